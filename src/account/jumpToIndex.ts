import { hideDialog, type DialogName } from '@/ui/dialogs'
import { go } from '@/ui/navigation'

/** To the home tab, also out of the dialog that ends a registration. */
export function jumpToIndex(): void {
  hideDialog('overResModal' as DialogName)
  void go('tab.dash')
}
