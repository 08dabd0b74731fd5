/** The dialogs that belong to no screen. */
export const dialogs = {
  promotionPicture: { load: () => import('@/push/PromotionPicture.vue'), sheet: true },
}

type DialogTable = typeof dialogs
declare module '@/ui/dialogs' {
  interface Dialogs extends DialogTable {}
}
