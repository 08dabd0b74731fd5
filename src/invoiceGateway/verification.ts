import { scan } from '@/platform/scanner'
import { AliLogSrv } from '@/services/AliLogSrv'
import type { Failure } from '@/services/ask'
import { thisSession } from '@/session/session'
import { platformMerchantId } from '@/session/user'
import { go } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { askWith, NOTICE, showNotice } from '@/ui/popups'
import { delay, once } from '@/ui/waiting'
import { askBackEnd } from './askBackEnd'
import CheckCodePopup from './CheckCodePopup.vue'
import { InvoiceService } from './InvoiceService'

const UNREADABLE = '发票查验解析二维码失败'
/** The prefixes of an invoice's QR code; the newest invoices have only a number. */
const KIND_CODE_AND_NUMBER = /^ *\d*,\d+,\d*,\d+(,|$)/

/** Checks an invoice by the QR code that is printed on it. */
export const Fpcy = once(async () => {
  const same = thisSession()
  let text: string | undefined
  try {
    text = await scan()
  } catch {
    void AliLogSrv.logger(2, 5, { title: UNREADABLE, description: '网络请求失败', refer: { sceneEntry: 'Fpcy' } })
    return void showNotice(UNREADABLE)
  }
  const complete = text === undefined || !same() ? undefined : await completeRollInvoice(text)
  if (complete !== undefined) await qrFPCODE(complete, same)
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
export async function qrFPCODE(text: string, same = thisSession()): Promise<void> {
  // oxlint-disable-next-line no-control-regex
  const qrcode = text.replace(/[\u0000-\u001F]/g, '')
  await withLoading('发票查验中...', async () => {
    await delay(500)
    if (!same()) return
    const answer = await askBackEnd(
      InvoiceService.invoiceFpcy,
      { qrcode, unionMerchantId: platformMerchantId() },
      {
        alert: NOTICE,
        words: { noReason: UNREADABLE },
        log: (failure) => ({ title: UNREADABLE, scene: 'qrFPCODE', level: 5, description: logged(failure, qrcode) }),
      },
    )
    if (answer.outcome === 'done') await go('fpcyResult', { fpcyResultParams: answer.reply })
  })
}

/** A text that is no invoice's code may be somebody's pay code: it stays out of the log, also where the reason quotes it. */
function logged(failure: Failure, qrcode: string): string {
  if (failure.outcome === 'lost') return failure.text
  if (KIND_CODE_AND_NUMBER.test(qrcode)) return failure.reason + qrcode
  return qrcode ? failure.reason.split(qrcode).join('***') : failure.reason
}
