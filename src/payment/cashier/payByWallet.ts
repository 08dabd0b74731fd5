/*
 * Collects a sale through a wallet, either by scanning the customer's code or by showing a QR
 * code, with the native side doing the payment. Both ways check the sale, record it as sent, wait
 * for the answer and pass it to `afterPayment` or `reportUnpaid`. What is recorded as sent must
 * end in a note, since the money may have moved even when the answer is lost. The QR way can also
 * upload the key and start again after a signature error.
 */
import { askDeviceId, NativeBridge } from '@/platform/native'
import { scan } from '@/platform/scanner'
import { always, type AskResult } from '@/services/ask'
import { askNative, type NativeResult } from '@/services/askNative'
import { merchantPubkeyUpload } from '@/services/terminal'
import type { Code } from '@/session/user'
import { isDialogShown } from '@/ui/dialogs'
import { passes } from '@/ui/forms/formRules'
import { holdLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { afterFailedPayment, afterLostPayment, afterPayment, walletNameOf, type PaidResult } from './afterPayment'
import { qrCodeEnvelope, scanEnvelope, walletOfCode } from './payRequests'
import { checkAmount, checkRemarkEmoji, checkService, currentSale, isCurrentSale, type Sale } from './sale'
import { recordAsSent, type SentSale } from './statusLine'

/**
 * Counts the repeats, not the first try, so at most four requests are sent.
 */
const MOST_RESTARTS = 3
const QR_OVERLAY_MS = 1000

type PayAnswer = AskResult<NativeResult<PaidResult & { totalSrcAmt?: Code }>>

const askPayment = (action: 'cashierScanForPay' | 'cashierQRCodeForPay', envelope: object): Promise<PayAnswer> =>
  askNative(NativeBridge.ask(action, envelope), { wanted: always, words: { from: 'data', noReason: '收款失败' } })

/** Only "failed" and "cancel" mean that no money came. */
function reportUnpaid(sale: SentSale, answer: PayAnswer, way: string): void {
  // Stays false unless the answer was refused. A lost answer therefore matches neither 'cancel'
  // nor 'failed' and is reported as unknown, as is a refusal with 'query_timeout'.
  const result = answer.outcome === 'refused' && answer.reply.result
  if (answer.outcome === 'dropped' || result === 'cancel') sale.note.cancelled()
  else if (answer.outcome === 'refused' && result === 'failed') afterFailedPayment(sale, answer.text)
  else afterLostPayment(sale, result === 'query_timeout' ? `${way}查询结果超时` : undefined)
}

export async function payByScan(sale: Sale): Promise<void> {
  if (checkRemarkEmoji() || !checkAmount(sale) || !checkService(sale)) return
  const look = { style: 'QQ', naviTitle: '扫码收款', type: 'Receipt_Scan', actualAmt: sale.srcAmt }
  const code = await scan(look).catch(() => undefined)
  // A scan that failed gives undefined and ends without a message. The session is compared because
  // the user may have changed while the scanner was open.
  if (code === undefined || !sale.isSameSession()) return
  if (!passes([code && typeof code === 'string', '扫描内容无效'])) return
  if (!passes([walletOfCode(code), `暂不支持此扫码内容（${code}）`])) return

  // Comes after all checks and right before the request, so an invalid code leaves no record of a
  // sent sale.
  const sent = recordAsSent(sale)
  const answer = await askPayment('cashierScanForPay', scanEnvelope(sale, code))
  if (answer.outcome !== 'done') return reportUnpaid(sent, answer, '扫码收款')
  const { data } = answer.reply
  // The wallet in the answer takes precedence, and the one derived from the scanned code fills in
  // when it is missing.
  const walletType = data?.walletType ?? walletOfCode(code)
  const wallet = walletNameOf(walletType)
  const text = `成功收款${data?.totalSrcAmt ?? sale.srcAmt}元${wallet ? `，来自${wallet}支付` : ''}`
  afterPayment(sent, { bizOrderNumber: data?.bizOrderNumber, walletType }, () => showAlert(text, { title: '收款成功' }))
}

const isStillOpen = (sale: Sale) => isCurrentSale(sale) && isDialogShown('CashierModal')

/**
 * All three must match. Any other refusal can't be cured by a new key and goes to `reportUnpaid`.
 */
const hasBadSignature = (answer: PayAnswer) =>
  answer.outcome === 'refused' && answer.reply.result === 'failed' && answer.reason === '签名错误'

/**
 * False when the device id can't be had, in which case nothing is uploaded.
 */
async function uploadKeyAgain(): Promise<boolean> {
  const device = await askDeviceId().catch(() => undefined)
  return !!device && 'id' in device && merchantPubkeyUpload({ device_id: device.id, merchantInput: device.id }, true)
}

export async function payByQrCode(sale: Sale, restarts = 0): Promise<void> {
  if (checkRemarkEmoji() || !checkService(sale) || !checkAmount(sale)) return
  const hideOverlay = holdLoading('收款码生成中...')
  // The overlay goes after one second even if the answer is still pending, or earlier when the
  // answer comes first.
  setTimeout(hideOverlay, QR_OVERLAY_MS)

  const sent = recordAsSent(sale)
  const answer = await askPayment('cashierQRCodeForPay', qrCodeEnvelope(sale))
  hideOverlay()
  // The native side's own screen has shown the success.
  if (answer.outcome === 'done') return afterPayment(sent, answer.reply.data ?? {})
  // Only a cashier that still shows this sale may start again; otherwise a new QR code would
  // appear after the user had left.
  if (hasBadSignature(answer) && restarts < MOST_RESTARTS && isStillOpen(sale)) {
    // Settles this attempt before the next one records its own.
    sent.note.failed()
    if (!(await uploadKeyAgain())) return
    // The sale is read anew, so an amount or remark changed during the upload counts. The repeated
    // call runs all the checks again.
    if (isStillOpen(sale)) return payByQrCode(currentSale(), restarts + 1)
  }
  // Also reached when the cashier was closed during the upload, and then the signature error is
  // reported as a failed payment.
  reportUnpaid(sent, answer, '收款码收款')
}
