import { LocalStore } from '@/platform/LocalStore'
import { ask, isFailure, showFailure } from '@/services/ask'
import { reasonOf } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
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
    const { phone, verifycode } = form
    const request = EventReport.submitUnlockUser({
      phone,
      verifycode,
      // The back end spells it so, and wants phone and code under both names.
      verfiyToken: LocalStore.get(TOKEN),
      telnumber: phone,
      verifyCode: verifycode,
    })
    const answer = await ask(request, { loading: true, words: { from: 'result' } })
    if (answer.outcome !== 'done') return void (isFailure(answer) && same() && showFailure(answer))
    if (same()) empty()
    await showAlert(reasonOf({ ...answer.reply, des: '解锁成功' }, 'result'))
    if (same()) hide()
  })

  return { form, hide, submitUnlockUser, ...rest }
}
