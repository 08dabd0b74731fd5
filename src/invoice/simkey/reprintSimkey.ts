import { pendingPrint } from '@/state/pendingPrint'
import { reportLoadFailure } from '@/ui/loadFailure'
import { askConfirm } from '@/ui/popups'
import { once } from '@/ui/waiting'

const offerReprint = once(async () => {
  if (!(await askConfirm('存在尚未打印的发票，是否继续打印？', { personal: true }))) return
  const simkey = await import('./simkey').catch((error) => reportLoadFailure('simkey', error))
  void simkey?.reprintSimkeyInvoice()
})

/** Offers to print a SIM-key invoice that waits for a printer, also when the user comes back from connecting one. */
export function checkForReprintSimkeyInvoice(cameBackFrom?: string): void {
  if (pendingPrint.printSimekyInvoiceAgain || cameBackFrom === 'bluetoothMng') void offerReprint()
}
