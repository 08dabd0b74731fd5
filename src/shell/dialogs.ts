const notBuilt = { load: () => import('./NotBuiltDialog.vue'), sheet: true, closeOnTap: true }

/** The dialogs that belong to no screen. */
export const dialogs = {
  loginmodal: { ...notBuilt, closeOnBack: false },
  RegisterModal: notBuilt,
  CashierModal: notBuilt,
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
