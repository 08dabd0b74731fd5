import { askGateway } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { returnCode } from '@/invoiceGateway/returnCode'
import { NOTICE, showNotice } from '@/ui/popups'

/** Sends an electronic invoice to a phone number or a mailbox, and tells the user how it went. */
export async function resendInvoice(fpqqlsh: string, addressee: string, scene: string) {
  const answer = await askGateway(InvoiceService.resendMessageForInvoice(fpqqlsh, addressee), fpqqlsh, {
    loading: '发送中...',
    alert: NOTICE,
    words: { refused: returnCode.SendElectronicTicketAgainError },
    log: { title: '再次发送电子票失败', scene, refer: { fpqqlsh } },
  })
  if (answer.outcome === 'done') void showNotice('发送成功')
  return answer
}
