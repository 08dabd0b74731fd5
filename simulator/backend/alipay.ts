import type { Fields } from './fields.ts'
import type { Subject } from './subject.ts'

/** What merchants pay the platform with Alipay: services, terminals and goods of the mall. */
export function alipayLedger() {
  /** The pay requests, each with whether it was paid. */
  const requests: { fields: Fields; isPaid: boolean }[] = []
  /** An order's requests are numbered "PL<settlementID>-<seconds>". */
  const paymentsOf = (settlementID: unknown) =>
    requests.filter(({ fields, isPaid }) => isPaid && fields.bizOrderNumber.startsWith(`PL${settlementID}-`))
  return { requests, paymentsOf, isPaid: (settlementID: unknown) => paymentsOf(settlementID).length > 0 }
}

export const alipay: Subject = ({ alipay: { requests } }) => ({
  '/api/pay/app': (fields, request) => {
    requests.push({ fields, isPaid: false })
    const order = {
      out_trade_no: fields.bizOrderNumber,
      total_amount: fields.srcAmt,
      gateway: new URL('/api/simulator/alipay', request.url).href,
    }
    return { code: 0, json: { payString: String(new URLSearchParams(order)) } }
  },
  // The Alipay app reports here.
  '/api/simulator/alipay': ({ bizOrderNumber }) => {
    const unpaid = requests.findLast(({ fields, isPaid }) => !isPaid && fields.bizOrderNumber === bizOrderNumber)
    if (unpaid) unpaid.isPaid = true
    return { code: unpaid ? 0 : 1 }
  },
})
