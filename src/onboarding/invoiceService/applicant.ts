import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { isOwnPlatform, user } from '@/session/user'
import { textOf } from '@/ui/text'

export const NO_TAXPAYER_ID = '暂无纳税人识别号,请完善后进行进件'

/** The taxpayer id of a merchant of the partner's platform, who can't change it here. Empty when there is none. */
export const partnerNsrsbh = () => textOf(user().nsrsbh)

/** The registered taxpayer id. Empty when there is none, or when the request is refused; nothing when it is lost. */
export async function getNsrsbh(): Promise<string | undefined> {
  if (!isOwnPlatform()) return partnerNsrsbh()
  const answer = await ask(EventReport.detail({ email: user().tel }))
  if (answer.outcome === 'lost') return undefined
  return answer.outcome === 'done' ? textOf(answer.reply.result?.merchant_info?.nsrsbh) : ''
}
