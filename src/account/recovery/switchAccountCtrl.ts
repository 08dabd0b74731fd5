import { reactive } from 'vue'
import { codeSent } from '@/account/forms/smsCode'
import { QdLoginUser } from '@/account/login/loginForm'
import { ask } from '@/services/ask'
import { reasonOf } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { hideDialog } from '@/ui/dialogs'
import { passes } from '@/ui/forms/formRules'
import { useOpening } from '@/ui/opening'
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
    return codeSent(EventReport.requestCode_qd({ email: checkParams.phone, type: '4' }), { wanted: same })
  }

  const checkVerifyCode = once(async () => {
    if (!passes([checkParams.verifycode, '验证码不能为空'])) return
    const same = thisOpening()
    const { email, deviceNo } = QdLoginUser.value
    const request = EventReport.unlockQdUser({ email, deviceId: deviceNo, verifyCode: checkParams.verifycode })
    const answer = await ask(request, { loading: true, alert: true, wanted: same, words: { from: 'result' } })
    if (answer.outcome !== 'done') return
    await showAlert(reasonOf({ ...answer.reply, des: '验证成功' }, 'result'))
    if (same()) hiddenModalCheckAccount()
  })

  return { checkParams, hiddenModalCheckAccount, getQdVerifyCode, checkVerifyCode }
}
