/** The dialogs that belong to no screen. */
export const dialogs = {}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
