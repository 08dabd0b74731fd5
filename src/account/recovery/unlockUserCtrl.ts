import { LocalStore } from '@/platform/LocalStore'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { phoneCode } from './phoneCode'

const TOKEN = 'UnlockUser_Token'

/** Unlocks an account that too many failed logins have locked. */
export function unlockUserCtrl() {
  const { form, thisOpening, isFilledIn, empty, hide, ...rest } = phoneCode(
    'UnlockModal',
    TOKEN,
    EventReport.sendUnlockUserVerifyCode,
  )

  const submitUnlockUser = once(async () => {
    if (!isFilledIn()) return
    const same = thisOpening()
    showLoading()
    const { phone, verifycode } = form
    const reply = await EventReport.submitUnlockUser({
      phone,
      verifycode,
      // The back end spells it so, and wants phone and code under both names.
      verfiyToken: LocalStore.get(TOKEN),
      telnumber: phone,
      verifyCode: verifycode,
    })
    if (!isDone(reply)) return void (same() && showAlert(wordsOf(reply, 'result')))
    if (same()) empty()
    await showAlert(wordsOf(reply, 'result', '解锁成功'))
    if (same()) hide()
  })

  return { form, hide, submitUnlockUser, ...rest }
}
