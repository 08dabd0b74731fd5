/*
 * Lets merchants sign up by themselves on one of two platforms, which the invite code tells apart.
 * On the own platform a code is sent to the phone, the registration must bring it back, and an
 * account joins the shared list; a later request fills in its details. On the partner's platform
 * no account is made, and only the nsrsbh of the application is remembered.
 */
import { smsCodes } from './smsCodes.ts'
import type { Subject } from './subject.ts'

/** Whose merchants register with which invite code. */
const INVITE_CODES = { own: '6688', partner: '9966' }

const PROVINCES = [
  { id: 33, provinceName: '浙江省' },
  { id: 32, provinceName: '江苏省' },
]
/**
 * Keyed by the ids of the provinces. A province without an entry gets an empty list.
 */
const CITIES: Record<string, { id: number; cityName: string }[]> = {
  33: [
    { id: 3301, cityName: '杭州市' },
    { id: 3302, cityName: '宁波市' },
    { id: 3303, cityName: '温州市' },
  ],
  32: [
    { id: 3201, cityName: '南京市' },
    { id: 3205, cityName: '苏州市' },
  ],
}

/** Merchants who come by themselves. */
export const registration: Subject = ({ accounts }, tell) => {
  // Codes go out and come back under the same name and phone: 'register' for the own platform,
  // 'apply' for the partner's.
  const { send, take } = smsCodes(tell)
  const find = (phone: string) => accounts.find((account) => account.phone === phone)
  const applications = new Set<string>()

  return {
    '/api/user/getArea': ({ level, areaid }) => ({ code: 0, list: level === '1' ? PROVINCES : (CITIES[areaid] ?? []) }),
    '/api/vovudoru/checkQdBD': ({ inviteCode }) =>
      inviteCode === INVITE_CODES.partner ? { code: 0, result: { email: 'service-0574' } } : { code: 1 },
    '/api/merchant/checkKorvelBD': ({ inviteCode }) =>
      inviteCode === INVITE_CODES.own ? { code: 0, result: { id: 501, channelId: 7 } } : { code: 1 },

    // Own platform
    '/api/merchant/tel/exists': ({ telnumber }) =>
      find(telnumber) ? { code: 1, result: '该手机号已注册' } : send('register', telnumber),
    '/api/merchant/merchantUserRegister'({ merchantTel, verifycode, smsToken, password, province, city }) {
      // Asked again here, since the number may have been registered after the code was sent. It
      // comes first, so a known number is refused without its code being looked at.
      if (find(merchantTel)) return { code: 1, des: '该手机号已注册' }
      if (!take('register', merchantTel, verifycode, smsToken)) return { code: 1, des: '验证码错误或已失效' }
      // Derived from the number of accounts: with 5 of them the new id is 1001005. It stays unique
      // only as long as accounts are never removed.
      const merchantId = 1_001_000 + accounts.length
      const record = {
        merchantId,
        departID: 100,
        id: merchantId,
        name: '',
        phone: merchantTel,
        tel: merchantTel,
        telnumber: merchantTel,
        email: '',
        channelId: 7,
        tag: '',
        merchant_info: {
          merchantid: merchantId,
          cellPhone: merchantTel,
          province,
          city,
          channelId: 7,
          operatorId: 501,
        },
      }
      const merchant = { statuses: { ticket: 98 } }
      accounts.push({ about: 'registered here', phone: merchantTel, password, platform: 'own', merchant, record })
      return { code: 0, result: { user: record } }
    },
    '/api/merchant/modifyMerchantInfo'({ merchantid, name, aliasName, address, merchantType, contact, email }) {
      const isNamed = ({ record }: (typeof accounts)[number]) => record.merchant_info?.name === name
      const account = accounts.find(({ record }) => String(record.merchantId) === merchantid)
      if (!account) return { code: 1 }
      // A name may belong to one merchant only. The merchant's own account is left out, so saving
      // again under the same name works.
      if (accounts.some((other) => isNamed(other) && String(other.record.merchantId) !== merchantid))
        return { code: 135 }
      const { record } = account
      // The contact person becomes the record's name, while the shop's name goes into
      // merchant_info.
      Object.assign(record, { name: contact, email })
      record.merchant_info = { ...record.merchant_info, name, aliasName, address, hasCert: merchantType }
      return { code: 0, merchant: [record.merchant_info, { tel: record.tel, name: contact, email }] }
    },
    '/api/merchant/detail'({ email }) {
      // The field is called email, but it is compared with the phones of the accounts.
      const account = find(email)
      return account ? { code: 0, result: account.record } : { code: 1 }
    },

    // Partner's platform
    '/api/merchant/getQdCaptcha': ({ username }) => send('apply', username),
    '/api/merchant/RegisterQDMerchant'({ username, captcha, nsrsbh }) {
      if (!take('apply', username, captcha)) return { code: 1, errmsg: '验证码错误或已失效' }
      // Must be worked out before the add below, or every application would look like a repeated
      // one. A repeat still gets code 0 and differs only in the message.
      const isNew = !find(username) && !applications.has(nsrsbh)
      applications.add(nsrsbh)
      return { code: 0, msg: isNew ? '成功' : '商户已存在' }
    },
  }
}
