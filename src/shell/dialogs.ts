/** The dialogs that belong to no screen. */
export const dialogs = {
  promotionPicture: { title: '活动', load: () => import('@/push/PromotionPicture.vue'), sheet: true },
  authConfirmModal: {
    title: '授权确认',
    // `load` is a function, so the import starts when it is called and not when this table is
    // read. A static import would pull the dialog's code into the start of the app.
    load: () => import('@/home/authorisations/templates/AuthConfirmModal.vue'),
    sheet: true,
  },
  searchModal: { title: '搜索', load: () => import('@/home/search/templates/searchModal.vue') },
  grantModal: { title: '授权协议', load: () => import('@/merchant/templates/grantRightAgreement.vue') },
  InvoiceAgreementModal: { title: '发票服务协议', load: () => import('@/merchant/templates/invoiceAgreement.vue') },
  serviceModal: { title: '用户服务协议', load: () => import('@/merchant/templates/serviceContract.vue') },
  qdServiceModal: { title: '服务协议', load: () => import('@/merchant/templates/qdServiceContract.vue') },
  reportDatePickModal: { title: '选择时间', load: () => import('@/ui/dates/reportDatePick.vue'), sheet: true },
  cancelReasonModal: { title: '取消订单', load: () => import('@/orders/delivery/templates/cancelReason.vue') },
  invoiceSPBMDetailModal: {
    title: '编码详情',
    // The path has to stay a literal: a bundler can split off a module only when it can read the
    // path at build time.
    load: () => import('@/invoice/config/goods/codes/templates/invoiceSPBMDetailSelect.vue'),
  },
  helpDocModal: { title: '产品说明', load: () => import('./about/templates/helpDoc.vue') },
  loginmodal: { title: '登录', load: () => import('@/account/login/templates/login_new.vue'), closeOnBack: false },
  modalForgetPsd: { title: '忘记密码', load: () => import('@/account/recovery/templates/forgetpsd_new.vue') },
  UnlockModal: { title: '账号解锁', load: () => import('@/account/recovery/templates/unlockUser.vue') },
  verifyCodeLoginModal: { title: '短信验证', load: () => import('@/account/recovery/templates/verifyCodeLogin.vue') },
  defaultPasswordUpdateModal: {
    title: '修改密码',
    load: () => import('@/account/recovery/templates/defaultPasswordUpdate.vue'),
  },
  switchAccountCheck: { title: '短信验证', load: () => import('@/account/recovery/templates/switchAccountCheck.vue') },
  RegisterModal: { title: '注册', load: () => import('@/account/registration/templates/merchantRegister.vue') },
  CashierModal: { title: '收款台', load: () => import('@/payment/cashier/templates/CashierModal.vue') },
}

/**
 * Derived from the object, so an entry added above gets its type without a second list to keep in
 * step.
 */
type DialogTable = typeof dialogs
/**
 * Merges the table into the `Dialogs` interface of the UI module, which thereby knows these keys
 * without importing the shell. It must be an interface, since a type alias can't be merged.
 * Renaming a key above changes the interface too, so typed uses of the old name stop compiling.
 */
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
