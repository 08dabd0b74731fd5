/** The dialogs that belong to no screen. */
export const dialogs = {
  promotionPicture: { load: () => import('@/push/PromotionPicture.vue'), sheet: true },
  grantModal: { load: () => import('@/merchant/templates/grantRightAgreement.vue') },
  InvoiceAgreementModal: { load: () => import('@/merchant/templates/invoiceAgreement.vue') },
  serviceModal: { load: () => import('@/merchant/templates/serviceContract.vue') },
  qdServiceModal: { load: () => import('@/merchant/templates/qdServiceContract.vue') },
  reportDatePickModal: { load: () => import('@/ui/reportDatePick.vue'), sheet: true },
  helpDocModal: { load: () => import('./about/templates/helpDoc.vue') },
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
