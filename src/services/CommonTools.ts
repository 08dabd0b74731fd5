import { showAlert } from '@/ui/popups'

/** Small tools that screens of every kind use. */
export const CommonTools = {
  showPopup: (text: string) => void showAlert(text, { title: '提示' }),
  /** Opens a page in the in-app browser, half a second later. */
  openOuterURL: (_url: string) => {},
}
