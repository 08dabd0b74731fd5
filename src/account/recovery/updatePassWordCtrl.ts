import { PASSWORD_CHANGED, passes, passwordRules } from '@/account/forms/formRules'
import { logoutUser } from '@/account/logout'
import { thisSession } from '@/account/session'
import { isNingboUser, isOwnPlatform, isPartnerPlatform, user } from '@/account/user'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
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

  /** Gives what went wrong, or nothing. */
  async function change(): Promise<string | undefined> {
    const { oldPassword, NewPassword } = merchantUpdatePsd
    if (isRegional) return changeRegionalPassword(userName, oldPassword, NewPassword)
    const reply = await EventReport.updatePsd({ ...merchantUpdatePsd, isKV, userName, departID })
    return isDone(reply) ? undefined : wordsOf(reply, 'errmsg')
  }

  const submitUpdatePsd = once(async () => {
    const { oldPassword, NewPassword, AgainPassword } = merchantUpdatePsd
    const { strong, given, repeated, equal } = passwordRules(NewPassword, AgainPassword)
    if (!passes([oldPassword, '原密码不能为空'], given, repeated, equal, ...(isOwn ? [strong] : []))) return
    const same = thisSession()
    showLoading('载入中...')
    const wrong = await change()
    if (!same()) return
    void showAlert(wrong ?? PASSWORD_CHANGED, !wrong || isRegional ? { title: '提示' } : {})
    if (!wrong) logoutUser()
  })

  return { merchantUpdatePsd, userName, submitUpdatePsd }
}
