/*
 * Sends a registration for review without sending it twice when an answer gets lost. `submit`
 * keeps `maybeSubmitted` on the registration, so the doubt outlives the call and the next one asks
 * for the status before it sends. Both ways to success end in `finish`.
 */
import { getServiceStatus } from '@/merchant/serviceStatus'
import { ask, type Refused } from '@/services/ask'
import type { PendingRequest, ServerReply } from '@/services/backend/reply'
import { go } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { askDetail, isSubmitted, statusAt } from './loaders'
import { isCurrentRegistration, type Registration } from './registration'

export const SENT = '发送成功'
export const SEND_FAILED = '发送失败'
const UNKNOWN = '网络异常，无法确认申请是否已提交。请稍后再次点击提交，将先查询结果，不会重复提交'

export const refreshServiceStatus = ({ merchantid }: Registration) =>
  void getServiceStatus(merchantid ?? '', { silent: true })

export const openResultScreen = (response: string) => go('infomationGivenIn', { response })

interface Submission {
  /** Checks the form and sends the request; nothing when a check fails. */
  send: () => PendingRequest<ServerReply> | undefined
  onSubmitted: () => unknown
  onRefused: (refusal: Refused) => unknown
}

/** Submits the registration for review. After a lost answer, the next call first asks whether it has arrived. */
export async function submit(registration: Registration, { send, onSubmitted, onRefused }: Submission) {
  // Once another registration is open, answers are dropped: neither a callback nor an alert
  // follows.
  const options = { loading: '提交中', wanted: () => isCurrentRegistration(registration) }
  const tellUnknown = () => void showAlert(UNKNOWN, { personal: true })
  function finish(): unknown {
    // Locks the registration before the callback runs, so whatever that opens already finds it
    // read-only.
    Object.assign(registration, { maybeSubmitted: false, readOnly: true })
    refreshServiceStatus(registration)
    return onSubmitted()
  }

  // Status 5 or above ends here as a success. A lower status, no entry or a refusal goes on to
  // send again, while a lost answer leaves the flag set for the next try.
  if (registration.maybeSubmitted) {
    const detail = await askDetail(registration, options)
    if (detail.outcome === 'dropped') return
    if (detail.outcome === 'lost') return tellUnknown()
    if (detail.outcome === 'done' && isSubmitted(statusAt(detail.reply, registration.gateway.id))) return finish()
  }

  // Called only after the check, so that no request is created for a registration that has already
  // arrived.
  const request = send()
  if (!request) return
  const answer = await ask(request, options)
  if (answer.outcome === 'done') return finish()
  if (answer.outcome === 'refused') return onRefused(answer)
  if (answer.outcome === 'dropped') return
  // Reached only when the answer was lost, so it is open whether the request arrived.
  registration.maybeSubmitted = true
  tellUnknown()
}
