/** The dialogs that belong to no screen. */
export const dialogs = {
  loginmodal: { load: () => import('@/account/templates/login_new.vue'), closeOnBack: false },

  modalForgetPsd: { load: () => import('@/account/recovery/templates/forgetpsd_new.vue') },
  UnlockModal: { load: () => import('@/account/recovery/templates/unlockUser.vue') },
  verifyCodeLoginModal: { load: () => import('@/account/recovery/templates/verifyCodeLogin.vue') },
  defaultPasswordUpdateModal: { load: () => import('@/account/recovery/templates/defaultPasswordUpdate.vue') },
  switchAccountCheck: { load: () => import('@/account/recovery/templates/switchAccountCheck.vue') },
  RegisterModal: { load: () => import('@/account/registration/templates/merchantRegister.vue') },
  promotionPicture: { load: () => import('@/push/PromotionPicture.vue'), sheet: true },
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
