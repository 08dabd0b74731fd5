import { reactive } from 'vue'
import { passes } from '@/account/forms/formRules'
import { codeSent } from '@/account/forms/smsCode'
import { QdLoginUser } from '@/account/login/loginForm'
import { isDone } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { useOpening } from '@/ui/opening'
import { showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'

/** Makes the partner's platform accept this phone for the account. The user then logs in again. */
export function switchAccountCtrl() {
  const checkParams = reactive({ phone: '', verifycode: '' })
  const thisOpening = useOpening('switchAccountCheck', (same) => {
    Object.assign(checkParams, { phone: QdLoginUser.value.email, verifycode: '' })
    void getQdVerifyCode(same)
  })
  const hiddenModalCheckAccount = () => hideDialog('switchAccountCheck')

  function getQdVerifyCode(same = thisOpening()): Promise<boolean> {
    showLoading()
    return codeSent(EventReport.requestCode_qd({ email: checkParams.phone, type: '4' }), { same })
  }

  const checkVerifyCode = once(async () => {
    if (!passes([checkParams.verifycode, '验证码不能为空'])) return
    const same = thisOpening()
    showLoading()
    const { email, deviceNo } = QdLoginUser.value
    const reply = await EventReport.unlockQdUser({ email, deviceId: deviceNo, verifyCode: checkParams.verifycode })
    if (!same()) return
    if (!isDone(reply)) return void showAlert(wordsOf(reply, 'result'))
    await showAlert(wordsOf(reply, 'result', '验证成功'))
    if (same()) hiddenModalCheckAccount()
  })

  return { checkParams, hiddenModalCheckAccount, getQdVerifyCode, checkVerifyCode }
}
