/** The dialogs that belong to no screen. */
export const dialogs = {
  promotionPicture: { load: () => import('@/push/PromotionPicture.vue'), sheet: true },
  authConfirmModal: { load: () => import('@/home/authorisations/templates/AuthConfirmModal.vue'), sheet: true },
  searchModal: { load: () => import('@/home/search/templates/searchModal.vue') },
  grantModal: { load: () => import('@/merchant/templates/grantRightAgreement.vue') },
  InvoiceAgreementModal: { load: () => import('@/merchant/templates/invoiceAgreement.vue') },
  serviceModal: { load: () => import('@/merchant/templates/serviceContract.vue') },
  qdServiceModal: { load: () => import('@/merchant/templates/qdServiceContract.vue') },
  reportDatePickModal: { load: () => import('@/ui/dates/reportDatePick.vue'), sheet: true },
  invoiceSPBMDetailModal: { load: () => import('@/invoice/config/goods/codes/templates/invoiceSPBMDetailSelect.vue') },
  helpDocModal: { load: () => import('./about/templates/helpDoc.vue') },
  loginmodal: { load: () => import('@/account/login/templates/login_new.vue'), closeOnBack: false },
  modalForgetPsd: { load: () => import('@/account/recovery/templates/forgetpsd_new.vue') },
  UnlockModal: { load: () => import('@/account/recovery/templates/unlockUser.vue') },
  verifyCodeLoginModal: { load: () => import('@/account/recovery/templates/verifyCodeLogin.vue') },
  defaultPasswordUpdateModal: { load: () => import('@/account/recovery/templates/defaultPasswordUpdate.vue') },
  switchAccountCheck: { load: () => import('@/account/recovery/templates/switchAccountCheck.vue') },
  RegisterModal: { load: () => import('@/account/registration/templates/merchantRegister.vue') },
  CashierModal: { load: () => import('@/payment/cashier/templates/CashierModal.vue') },
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
