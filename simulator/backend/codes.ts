/*
 * Lets the holder of an account regain access: each flow sends a code by SMS under a purpose, and
 * a second request must present that code under the same purpose before the account changes. The
 * changes are a new password, a cleared failure count or one more known phone. They are made on
 * the shared accounts, so the login and device checks in accounts.ts see them at once.
 */
import type { Account } from './shop.ts'
import { smsCodes } from './smsCodes.ts'
import type { Subject } from './subject.ts'

const WRONG_CODE = '验证码错误或已失效'

/** Account recovery: SMS codes and new passwords. */
export const codes: Subject = ({ accounts }, tell) => {
  const { send, take } = smsCodes(tell)
  // Defaults to the merchant's own platform; handlers for partner accounts have to name theirs.
  const find = (phone: string, platform: Account['platform'] = 'own') =>
    accounts.find((account) => account.phone === phone && account.platform === platform)

  function setPassword(account: Account | undefined, password: string): void {
    // Clearing the failures means that a new password also unlocks the account. Without an account
    // nothing happens.
    if (account) Object.assign(account, { password, failures: 0 })
  }

  return {
    // A forgotten password
    '/api/merchant/isKorvelMerchant': ({ telnumber }) => ({ code: find(telnumber) ? 0 : 1 }),
    '/api/merchant/verifycode/forget/psw': ({ telnumber }) => send('password', telnumber),
    '/api/merchant/forgetpsd'({ telnumber, verifycode, passwordNew, smsToken }) {
      if (!take('password', telnumber, verifycode, smsToken)) return { code: 1, des: WRONG_CODE }
      setPassword(find(telnumber), passwordNew)
      return { code: 0 }
    },
    '/api/vovudoru/send/verifycode': ({ email, type }) =>
      find(email, 'partner') ? send(`partner ${type}`, email) : { code: 1, result: '该账号不存在' },
    '/api/vovudoru/forgetpsd'({ email, password, captcha }) {
      // The purpose has to match the one built when the code was sent: type 1 gives "partner 1"
      // for a new password, and type 4 gives "partner 4" for a new device.
      if (!take('partner 1', email, captcha)) return { code: 1, result: WRONG_CODE }
      setPassword(find(email, 'partner'), password)
      return { code: 0 }
    },

    // A password to be changed
    '/api/merchant/updatepsd'({ isKV, userName, oldPassword, NewPassword }) {
      const account = find(userName, isKV === '1' ? 'own' : 'partner')
      // An unknown account has no password to match, so it gets the same answer as a wrong one.
      if (account?.password !== oldPassword) return { code: 1, errmsg: '原密码错误' }
      setPassword(account, NewPassword)
      return { code: 0 }
    },

    // A locked account
    '/api/merchant/sendUnlockUserVerifyCode': ({ telnumber }) => send('unlock', telnumber),
    '/api/merchant/submitUnlockUser'({ telnumber, verifyCode, verfiyToken }) {
      if (!take('unlock', telnumber, verifyCode, verfiyToken)) return { code: 1, result: WRONG_CODE }
      // If both platforms have the number, the account on the own platform is unlocked.
      const account = find(telnumber) ?? find(telnumber, 'partner')
      if (account) account.failures = 0
      return { code: 0, result: '账号已解锁，请重新登录' }
    },

    // A phone that the account was never used on
    '/api/merchant/sendLoginVerifyCode': ({ telnumber, email }) => send('login', telnumber, email),
    '/api/merchant/submitVerifyCodeLogin'({ phone, verifycode, verifyToken, deviceId }) {
      const sent = take('login', phone, verifycode, verifyToken)
      if (!sent) return { code: 1, result: WRONG_CODE }
      // The account is the one named when the code was sent, since the phone that receives the
      // code may differ from it. From then on the device check lets this device through.
      find(sent.account)?.phones?.push(deviceId)
      return { code: 0 }
    },
    '/api/merchant/unlockQdUser'({ email, deviceId, verifyCode }) {
      if (!take('partner 4', email, verifyCode)) return { code: 1, result: WRONG_CODE }
      find(email, 'partner')?.phones?.push(deviceId)
      return { code: 0, result: '设备验证成功，请重新登录' }
    },
  }
}
