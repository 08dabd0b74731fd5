import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { isOwnPlatform, user } from '@/session/user'

export const NO_TAXPAYER_ID = '暂无纳税人识别号,请完善后进行进件'

/** The merchant whose invoice service is applied for. */
export function applicant() {
  const { merchant_info, qdMerchantId, name } = user()
  return isOwnPlatform()
    ? { merchantId: merchant_info?.merchantid, name: merchant_info?.name }
    : { merchantId: qdMerchantId, name }
}

/** A missing taxpayer id also comes as null or as an empty record. */
const idText = (id: unknown) => (id && typeof id !== 'object' ? String(id) : '')

/** The taxpayer id of a merchant of the partner's platform, who can't change it here. Empty when there is none. */
export const partnerNsrsbh = () => idText(user().nsrsbh)

/** The registered taxpayer id. Empty when there is none, or when the request fails. */
export async function getNsrsbh(): Promise<string> {
  if (!isOwnPlatform()) return partnerNsrsbh()
  const answer = await ask(EventReport.detail({ email: user().tel }))
  return answer.outcome === 'done' ? idText(answer.reply.result?.merchant_info?.nsrsbh) : ''
}
