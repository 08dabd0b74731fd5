import { askGateway } from '@/invoice/gateway/askBackEnd'
import { InvoiceService } from '@/invoice/gateway/InvoiceService'
import { returnCode } from '@/invoice/gateway/returnCode'
import { showAlert } from '@/ui/popups'

/** Sends an electronic invoice to a phone number or a mailbox, and tells the user how it went. */
export async function resendInvoice(fpqqlsh: string, addressee: string, scene: string) {
  const answer = await askGateway(InvoiceService.resendMessageForInvoice(fpqqlsh, addressee), fpqqlsh, {
    loading: '发送中...',
    alert: '提示',
    words: { refused: returnCode.SendElectronicTicketAgainError },
    log: { title: '再次发送电子票失败', scene, refer: { fpqqlsh } },
  })
  if (answer.outcome === 'done') void showAlert('发送成功', { title: '提示' })
  return answer
}
