import { loginUserModel } from '@/account/login/loginForm'
import { signIn } from '@/account/login/signIn'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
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
    const request = EventReport.submitVerifyCodeLogin({
      ...form,
      verifyToken: LocalStore.get(TOKEN),
      deviceId: loginUserModel.deviceNo,
    })
    const answer = await ask(request, { loading: true, alert: true, wanted: thisOpening(), words: { from: 'result' } })
    if (answer.outcome !== 'done') return
    empty()
    hide()
    void signIn(loginUserModel)
  })

  return { form, hide, verifyCodeLoginMethod, ...rest }
}
