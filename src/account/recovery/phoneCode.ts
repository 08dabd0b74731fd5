import { reactive } from 'vue'
import { codeSent } from '@/account/forms/smsCode'
import { isAlive } from '@/account/login/loginForm'
import type { StoredKey } from '@/platform/storedKeys'
import type { Fields, ServerReply } from '@/services/backend/reply'
import { hideDialog, type DialogName } from '@/ui/dialogs'
import { passes } from '@/ui/forms/formRules'
import { regExpPhone } from '@/ui/forms/patterns'
import { useOpening } from '@/ui/opening'

const EMPTY = { phone: '', verifycode: '' }

/** Shared by the two dialogs that resume a login with an SMS code. */
export function phoneCode(name: DialogName, tokenKey: StoredKey, send: (fields: Fields) => Promise<ServerReply>) {
  const form = reactive({ ...EMPTY })
  const thisOpening = useOpening(name)
  let wasSent = false

  return {
    form,
    thisOpening,
    /** The dialogs go on with the login below them, which must be filled in. */
    isAlive,
    hide: () => hideDialog(name),
    empty: () => void Object.assign(form, EMPTY),

    async sendCode(): Promise<boolean> {
      if (!passes([regExpPhone.test(form.phone), '请填写正确的手机号码格式'])) return false
      const asked = send({ telnumber: form.phone, type: '2' })
      const sent = await codeSent(asked, { wanted: thisOpening(), tellsDes: true, tokenKey })
      wasSent ||= sent
      return sent
    },

    isFilledIn: () =>
      passes(
        [form.phone, '手机号不能为空'],
        [form.verifycode, '验证码不能为空'],
        [wasSent, '验证码错误,请重新获取验证码'],
      ),
  }
}
