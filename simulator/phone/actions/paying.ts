/*
 * Takes wallet payments through the gateway and lets the simulated customer decide how they end.
 * collect creates the order, shows a waiting screen, reports the outcome and then returns the
 * result; a refund is a single post.
 */
import type { Inside } from '../plugin.ts'
import { post } from './post.ts'

type Envelope = Record<string, any>

const REFUSALS = { refuses: '顾客取消了支付', hasNoMoney: '顾客账户余额不足' }

/** The native actions that take and return wallet payments, through the gateway and with the simulated customer. */
export function paying({ customer, display }: Inside) {
  async function collect(address: string, { data }: Envelope) {
    const { code, errmsg, bizOrderNumber } = await post(address, data)
    if (code !== 0) return { result: 'failed', data: errmsg }

    const { does } = customer
    const { srcAmt: amount, qrcode, walletType = customer.wallet } = data
    const report = (isPaid: boolean) =>
      post(new URL('/korvel/wallet', address).href, { bizOrderNumber, walletType, isPaid })
    const waiting = qrcode
      ? { title: '等待顾客付款', amount, button: '取消' }
      : { title: '请顾客扫码付款', amount, button: '取消', code: `https://pay.example.com/${bizOrderNumber}` }

    // A true result from display means cancelled, and the gateway hears of it before the action
    // ends.
    if (await display(waiting, does === 'takesLong' ? 6000 : qrcode ? 1000 : 3000)) {
      await report(false)
      return { result: 'cancel' }
    }
    if (does === 'takesLong') {
      // Nothing is reported yet: the action times out, and the order stays open until pay is
      // called.
      customer.late.push({ amount, pay: async () => void (await report(true)) })
      customer.changed()
      return { result: 'query_timeout' }
    }
    // Refusals are reported too, with isPaid false.
    await report(does === 'pays')
    if (does !== 'pays') return { result: 'failed', data: REFUSALS[does] }
    if (!qrcode) await display({ title: '收款成功', amount, button: '完成' }, 3000)
    return { result: 'success', data: { bizOrderNumber, walletType, totalSrcAmt: amount } }
  }

  return {
    cashierScanForPay: (envelope: Envelope) => collect(envelope.payUrl, envelope),
    cashierQRCodeForPay: (envelope: Envelope) => collect(envelope.qrcodeUrl, envelope),
    async refundPayQRCode({ data, payRefundUrl }: Envelope) {
      const { code, errmsg } = await post(payRefundUrl, data)
      return code === 0 ? { result: 'success', data: '退款成功' } : { result: 'failed', data: errmsg }
    },
  }
}
