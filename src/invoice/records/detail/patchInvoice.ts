/*
 * Reprints a paper invoice from the detail screen: `printInvoiceOrList` leads the choice and hands
 * over the device number, and the callback sends the print request.
 */
import { printInvoiceOrList } from '@/invoice/issue/print/paperPrint'
import { ask } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { showNotice } from '@/ui/popups'
import { detailLog } from './scene'

const FAILED = '网络请求失败'

/** Prints the invoice or its goods list again. `onPrinted` is called for the invoice only. */
export const patchInvoice = (record: InvoiceRecord, onPrinted: () => void) =>
  printInvoiceOrList(record, 'detail', async (jsbh) => {
    // `jsbh` comes from the print step and not from the record.
    const { fpqqlsh } = record
    const answer = await ask(AccountCenter.patchInvoicePrint({ fpqqlsh, jsbh }), {
      done: isZero,
      alert: true,
      words: { lost: FAILED, noReason: FAILED },
      log: detailLog('补打发票失败', { fpqqlsh }, FAILED),
    })
    // `alert: true` leaves telling the user to `ask`, so a failure just ends here and the shown
    // status stays as it was.
    if (answer.outcome !== 'done') return
    onPrinted()
    void showNotice('发票已补打')
  })
