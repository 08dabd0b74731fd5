import { passwordRules, PASSWORD_CHANGED } from '@/account/forms/passwordRules'
import { logoutUser } from '@/account/logout'
import { ask, isFailure, showFailure, type AskResult } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { isNingboUser, isOwnPlatform, isPartnerPlatform, user } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { NOTICE, showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { passwordForm } from './passwordForm'
import { changeRegionalPassword } from './regionalPassword'

/** Lets a signed-in merchant change the password, on the platform that keeps it. */
export function updatePassWordCtrl() {
  const { isKV, departID, phone, email, nsrsbh, username } = user()
  const isOwn = isOwnPlatform()
  const isRegional = isPartnerPlatform() && isNingboUser()
  const userName = (isOwn ? phone || email : isRegional ? nsrsbh : username) ?? ''
  const merchantUpdatePsd = passwordForm()

  function change(): Promise<AskResult<unknown>> {
    const { oldPassword, NewPassword } = merchantUpdatePsd
    if (isRegional) return changeRegionalPassword(userName, oldPassword, NewPassword)
    return ask(EventReport.updatePsd({ ...merchantUpdatePsd, isKV, userName, departID }), { loading: '载入中...' })
  }

  const submitUpdatePsd = once(async () => {
    const { oldPassword, NewPassword, AgainPassword } = merchantUpdatePsd
    const { strong, given, repeated, equal } = passwordRules(NewPassword, AgainPassword)
    if (!passes([oldPassword, '原密码不能为空'], given, repeated, equal, ...(isOwn ? [strong] : []))) return
    const answer = await change()
    if (isFailure(answer)) void showFailure(answer, isRegional ? NOTICE : undefined)
    if (answer.outcome !== 'done') return
    void showNotice(PASSWORD_CHANGED)
    logoutUser()
  })

  return { merchantUpdatePsd, userName, submitUpdatePsd }
}
