import { loginUserModel } from '@/account/login/loginForm'
import { signIn } from '@/account/login/signIn'
import { LocalStore } from '@/platform/LocalStore'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { phoneCode } from './phoneCode'

const TOKEN = 'VerifyCodeLogin_Token'

/** Makes the back end accept this phone for the account, and takes up the login again. */
export function verifyCodeLogin() {
  const { form, thisOpening, isFilledIn, empty, hide, ...rest } = phoneCode('verifyCodeLoginModal', TOKEN, (fields) =>
    EventReport.sendLoginVerifyCode({ ...fields, email: loginUserModel.email }),
  )

  const verifyCodeLoginMethod = once(async () => {
    if (!isFilledIn()) return
    const same = thisOpening()
    showLoading()
    const reply = await EventReport.submitVerifyCodeLogin({
      ...form,
      verifyToken: LocalStore.get(TOKEN),
      deviceId: loginUserModel.deviceNo,
    })
    if (!same()) return
    if (!isDone(reply)) return void showAlert(wordsOf(reply, 'result'))
    empty()
    hide()
    void signIn(loginUserModel)
  })

  return { form, hide, verifyCodeLoginMethod, ...rest }
}
