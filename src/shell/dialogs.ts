const notBuilt = { load: () => import('./NotBuiltDialog.vue'), sheet: true, closeOnTap: true }

/** The dialogs that belong to no screen. */
export const dialogs = {
  loginmodal: { load: () => import('@/account/templates/login_new.vue'), closeOnBack: false },

  // Opened by the sign-in, and not built yet.
  UnlockModal: notBuilt,
  verifyCodeLoginModal: notBuilt,
  modalForgetPsd: notBuilt,
  defaultPasswordUpdateModal: notBuilt,
  switchAccountCheck: notBuilt,
  RegisterModal: notBuilt,
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
