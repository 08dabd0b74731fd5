/*
 * Keeps the ticket of a self-service invoice and prints it on demand. keepTicket stores it on the
 * confirmation, and the function from ticketPrinter reads it there at the moment of the tap, so
 * the printer can be created before any ticket exists. Both show the same notice when there is
 * nothing to print.
 */
import { grossTicketRow, ticketRows } from '@/invoice/form/lineMath'
import type { IssueReply } from '@/invoiceGateway/InvoiceService'
import { CommonTools } from '@/services/CommonTools'
import { pendingPrint } from '@/state/pendingPrint'
import { go } from '@/ui/navigation'
import { delay, once } from '@/ui/waiting'
import { printLog } from '../print/printOrigin'
import { askSelfServiceLink, hasOwnPrinter, merchantName, printCodeInvoice, PRINTING_TICKET } from '../print/ticket'
import type { Confirmation } from './confirmation'

const PRINT_LOCK_MS = 3000
const NO_TICKET = '暂无可打印的自助开票二维码，请在“发票查询”中查看开票结果'

/** Keeps the ticket of a saved self-service invoice. The link is asked for when the issue reply was lost. */
export async function keepTicket(confirmation: Confirmation, serial: string, reply: IssueReply = {}): Promise<void> {
  const { je, groups, unionMerchantId } = confirmation.request
  // All three values come from one source: the issue reply if it has a link, otherwise the query
  // by serial number.
  const { qrcode, kpjzsj, shbz } = reply.qrcode ? reply : await askLink(serial, unionMerchantId)
  if (!qrcode) return CommonTools.showPopup(NO_TICKET)
  confirmation.ticket = {
    CodeUrl: qrcode,
    totalPrice: je,
    getkpjzsj: kpjzsj ?? '',
    kpqqlsh: serial,
    vuvu: merchantName(),
    group: ticketRows(groups).map(grossTicketRow),
    shbz: shbz || '',
  }
}

async function askLink(serial: string, shId: unknown): Promise<IssueReply> {
  const answer = await askSelfServiceLink(serial, shId, { loading: '二维码生成中...' })
  // The query names the link url; it is renamed so that keepTicket can read both replies alike.
  // Any other outcome gives an empty object and so ends in the notice.
  return answer.outcome === 'done' ? { ...answer.reply, qrcode: answer.reply.url } : {}
}

/** The footer's "打印二维码". Taps less than 3 s apart print one ticket. */
export function ticketPrinter(confirmation: Confirmation): () => void {
  async function print(): Promise<void> {
    const result = await printCodeInvoice(confirmation.ticket!, {
      loading: !hasOwnPrinter() && PRINTING_TICKET,
      log: printLog('confirmation', '二维码打印失败'),
    })
    if (result === 'success') pendingPrint.printCodeInvoiceAgain = false
    if (result === 'needconnect') await go('bluetoothMng', { printCodeInvoice: true })
  }
  // The returned promise is that of the delay, not of the print, so the lock lasts 3000 ms from
  // the tap however long printing takes.
  const printOnce = once(() => {
    void print()
    return delay(PRINT_LOCK_MS)
  })
  return () => (confirmation.ticket ? void printOnce() : CommonTools.showPopup(NO_TICKET))
}
