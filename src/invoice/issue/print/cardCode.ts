/*
 * Asks the back end for a link and shows it as a QR code in a popup. The screen decides the form
 * of the request, and with it the title and the name under which a failure is logged.
 */
import { askTwin, twinFormOf, type TwinReply } from '@/invoiceGateway/askTwin'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { toDecimal2 } from '@/ui/amounts'
import { askWith, NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { printLog, type PrintOrigin } from './printOrigin'
import Codemodal from './templates/Codemodal.vue'

/** Shows the QR code with which the buyer saves an electronic invoice to the WeChat card package. */
export const showWeixinQRcode = once(async ({ fpqqlsh, je, kprq }: InvoiceRecord, from: PrintOrigin) => {
  const SQYLJObj = { fpqqlsh, jshj: toDecimal2(je), kprq: kprq ?? '', source: 'app', type: '2' }
  // After an approval the request always has the document form; the other screens use the form
  // that twinFormOf gives for 'SQYLJ'.
  const form = from === 'approval' ? 'document' : twinFormOf('SQYLJ')
  const title = from === 'detail' && form === 'document' ? '扫码保存电子发票至微信卡包失败' : '二维码生成失败'
  const answer = await askTwin('SQYLJ', SQYLJObj, {
    form,
    loading: '二维码生成中...',
    alert: NOTICE,
    log: { ...printLog(from, title), sentAs: form === 'json' ? 'SQYLJObj' : 'sqyljXml' },
    read: linkIn,
  })
  if (answer.outcome === 'done') void askWith(Codemodal, { weixingUrl: answer.reply }, { personal: true })
})

function linkIn({ auth_url }: TwinReply<'SQYLJ'>): string {
  // Throwing keeps an empty link from counting as an answer, so no code is drawn from it.
  if (!textOf(auth_url)) throw new Error('No link in the reply')
  return textOf(auth_url)
}
