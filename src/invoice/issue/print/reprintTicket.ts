/*
 * Prints a self-service ticket again from a stored record. A printer must be known before the user
 * is asked to confirm; then the link for the ticket's code is fetched, and the ticket is built
 * from it and the record. Without a printer the user is taken to the 'bluetoothMng' screen
 * instead.
 */
import { ticketRows } from '@/invoice/form/lineMath'
import { returnCode } from '@/invoiceGateway/returnCode'
import { bluetoothPrintDevice, queryBluetoothConfig } from '@/services/printer'
import type { InvoiceRecord, StoredLine } from '@/services/replies/invoices'
import { go } from '@/ui/navigation'
import { askConfirm, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { printLog } from './printOrigin'
import { askSelfServiceLink, hasOwnPrinter, merchantName, printCodeInvoice, PRINTING_TICKET } from './ticket'

/** Prints the ticket of a self-service invoice again. `lines` have the prices with tax, `djShow` and `jeShow`. */
export const handleReprintCodeInvoice = once(async (record: InvoiceRecord, lines: StoredLine[]) => {
  if (!hasOwnPrinter()) {
    // The name checked next is read after this query, so the wait is needed: checking earlier
    // could miss a printer that the query finds.
    await queryBluetoothConfig({ keepsStored: true })
    if (!bluetoothPrintDevice.value.name) return go('bluetoothMng')
  }
  await reprintCodeInvoice(record, lines)
})

async function reprintCodeInvoice({ fpqqlsh, unionMerchantId: shId, je }: InvoiceRecord, lines: StoredLine[]) {
  if (!(await askConfirm(returnCode.getMsg('060007'), { personal: true }))) return
  const log = { ...printLog('detail', '补打二维码失败'), refer: { fpqqlsh, shId } }
  const link = await askSelfServiceLink(fpqqlsh, shId, {
    loading: PRINTING_TICKET,
    log: { ...log, description: '网络请求失败' },
  })
  if (link.outcome !== 'done') return

  const { url, kpjzsj, shbz } = link.reply
  // The time loses its hyphens, so "2024-01-05" becomes "20240105". The rows take `djShow` and
  // `jeShow` as price and amount, because the stored `dj` and `je` of a line are not the values
  // with tax.
  const ticket = {
    CodeUrl: url,
    totalPrice: je,
    getkpjzsj: String(kpjzsj ?? '').replace(/-/g, ''),
    kpqqlsh: fpqqlsh,
    vuvu: merchantName(),
    group: ticketRows(lines.map((line) => ({ ...line, dj: line.djShow, je: line.jeShow }))),
    shbz: shbz || '',
  }
  const result = await printCodeInvoice(ticket, { log })
  if (result === 'success') void showAlert('打印成功')
  if (result === 'needconnect') await go('bluetoothMng')
}
