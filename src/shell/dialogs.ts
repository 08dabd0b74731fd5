const notBuilt = { load: () => import('./NotBuiltDialog.vue'), sheet: true, closeOnTap: true }

/** The dialogs that belong to no screen. */
export const dialogs = {
  promotionPicture: { load: () => import('@/push/PromotionPicture.vue'), sheet: true },
  grantModal: { load: () => import('@/merchant/templates/grantRightAgreement.vue') },
  InvoiceAgreementModal: { load: () => import('@/merchant/templates/invoiceAgreement.vue') },
  serviceModal: { load: () => import('@/merchant/templates/serviceContract.vue') },
  qdServiceModal: { load: () => import('@/merchant/templates/qdServiceContract.vue') },
  reportDatePickModal: { load: () => import('@/ui/reportDatePick.vue'), sheet: true },
  helpDocModal: { load: () => import('./about/templates/helpDoc.vue') },
  loginmodal: { load: () => import('@/account/templates/login_new.vue'), closeOnBack: false },
  // Opened by the sign-in, and not built yet.
  UnlockModal: notBuilt,
  verifyCodeLoginModal: notBuilt,
  modalForgetPsd: notBuilt,
  defaultPasswordUpdateModal: notBuilt,
  switchAccountCheck: notBuilt,
  RegisterModal: notBuilt,
  CashierModal: notBuilt,
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
