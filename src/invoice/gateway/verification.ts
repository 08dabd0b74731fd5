import { thisSession } from '@/account/session'
import { isPartnerPlatform, user } from '@/account/user'
import { scan } from '@/platform/scanner'
import { AliLogSrv } from '@/services/AliLogSrv'
import { isDone } from '@/services/backend/RequestSrvData'
import { go } from '@/ui/navigation'
import { hideLoading, showLoading } from '@/ui/overlay'
import { askWith, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { refusalOf } from './askBackEnd'
import CheckCodePopup from './CheckCodePopup.vue'
import { InvoiceService } from './InvoiceService'

const UNREADABLE = '发票查验解析二维码失败'
const UNREACHED = '网络请求失败'
/** With these an invoice's code begins; the newest invoices have a number alone. */
const KIND_CODE_AND_NUMBER = /^ *\d*,\d+,\d*,\d+(,|$)/

const tell = (message: string) => void showAlert(message, { title: '提示' })
const log = (sceneEntry: string, description: string) =>
  void AliLogSrv.logger(2, 5, { title: UNREADABLE, description, refer: { sceneEntry } })

/** Checks an invoice by the QR code that is printed on it. */
export const Fpcy = once(async () => {
  let text: string | undefined
  try {
    text = await scan()
  } catch {
    log('Fpcy', UNREACHED)
    return tell(UNREADABLE)
  }
  const complete = text === undefined ? undefined : await completeRollInvoice(text)
  if (complete !== undefined) await qrFPCODE(complete)
})

/** The code of a roll invoice lacks its check code, and at times the day. Nothing when the user gives up. */
async function completeRollInvoice(text: string): Promise<string | undefined> {
  const fields = text.split(',')
  if (fields.length < 8 || fields[1] !== '11' || fields[6]!.trim()) return text
  const day = fields[5]!.trim()
  const answer = await askWith<{ jym: string; day: string }>(CheckCodePopup, { needsDay: !day })
  if (!answer) return undefined
  fields[5] = day || answer.day.replace(/-/g, '')
  fields[6] = answer.jym
  return fields.join(',')
}

/** Asks for the official record of the invoice and shows it. */
export async function qrFPCODE(text: string): Promise<void> {
  // oxlint-disable-next-line no-control-regex
  const qrcode = text.replace(/[\u0000-\u001F]/g, '')
  // Somebody's pay code, say, is nobody else's business.
  if (!KIND_CODE_AND_NUMBER.test(qrcode)) return tell(UNREADABLE)
  const same = thisSession()
  showLoading('发票查验中...')
  await new Promise((resolve) => setTimeout(resolve, 500))
  const reply = await InvoiceService.invoiceFpcy({
    qrcode,
    unionMerchantId: isPartnerPlatform() ? user().qdMerchantId : user().merchant_info?.merchantid,
  }).catch(() => undefined)
  if (same() && reply && isDone(reply)) await go('fpcyResult', { fpcyResultParams: reply })
  hideLoading()
  if (!same() || (reply && isDone(reply))) return
  const reason = reply ? refusalOf(reply) : UNREACHED
  log('qrFPCODE', reply ? reason + qrcode : reason)
  tell(reason || UNREADABLE)
}
