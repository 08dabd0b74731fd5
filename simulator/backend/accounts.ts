/*
 * Answers the requests that sign merchants in and look up their records, working on the account
 * list that the shop shares with the other subjects. A password attempt changes the account's
 * failure count, which the lockout check then reads. The device check reads the list of phones
 * that the SMS handlers in codes.ts extend. The other handlers look an account up and reshape its
 * record without changing it.
 */
import { merchantAccount, platformCodeOf } from './merchantData.ts'
import { hasPassword } from './passwords.ts'
import type { Account } from './shop.ts'
import type { Subject } from './subject.ts'

const MOST_FAILURES = 5
const LOCKED = { code: 142, result: '密码错误次数过多，账号已锁定，请通过手机验证码解锁' }
const NEW_PHONE = { code: 1, result: '该账号未在本设备登录过，请使用验证码登录' }
const NO_MERCHANT = { code: 1, errmsg: '商户不存在' }

/**
 * A missing count means no failures. The fifth wrong password brings the count to 5, so that same
 * attempt is already answered as locked.
 */
const isLocked = ({ failures = 0 }: Account) => failures >= MOST_FAILURES
/**
 * Where a record has both ids, qdMerchantId wins.
 */
const merchantIdOf = ({ record }: Account) => record.qdMerchantId ?? record.merchantId
const merchantNameOf = ({ record }: Account) => record.merchant_info?.name ?? record.name

/** Login, the device check and the merchant's record. */
export const accounts: Subject = ({ accounts, settings }) => {
  // Without a platform, the first account with this phone is taken, so the order of the list
  // decides when both platforms know the number.
  const find = (phone: unknown, platform?: Account['platform']) =>
    accounts.find((account) => account.phone === phone && (!platform || account.platform === platform))
  const ofMerchant = (id: unknown) => merchantAccount(accounts, id)

  /** Compares the password, and locks the account when that fails too often. */
  function tryPassword(account: Account, password: string): boolean {
    // A locked account fails even with the right password, so signing in can't reset its count.
    // The handlers in codes.ts do that.
    if (isLocked(account) || !hasPassword(account, password)) {
      account.failures = (account.failures ?? 0) + 1
      return false
    }
    account.failures = 0
    return true
  }

  return {
    '/api/merchant/checkFirstLogin': ({ mobile }) => ({ code: find(mobile)?.password === '' ? 143 : 0 }),

    '/api/merchant/checkAccountLockout'({ email }) {
      const account = find(email)
      return account && isLocked(account) ? LOCKED : { code: 0 }
    },

    '/api/merchant/checkRegisteredAccount'({ email, deviceId, isQuendal }) {
      const account = find(email, isQuendal ? 'partner' : 'own')
      // An unknown account passes, as does one that keeps no list of phones. Rejecting an unknown
      // account is left to the login handlers.
      if (!account?.phones || account.phones.includes(deviceId)) return { code: 0 }
      const resp = { cip: '10.0.0.7', merchantId: merchantIdOf(account), merchantName: merchantNameOf(account) }
      return { ...NEW_PHONE, resp }
    },

    '/api/merchant/login'({ email, password }) {
      const account = find(email, 'own')
      if (!account) return { code: 1, result: '账号不存在' }
      if (tryPassword(account, password)) return { code: 0, result: account.record }
      // Must come after tryPassword, which may just have raised the count to the limit.
      return isLocked(account) ? LOCKED : { code: 1, result: '用户名或密码错误' }
    },

    '/api/vovudoru/login'({ email, password }) {
      const account = find(email, 'partner')
      // An unknown account, a wrong password and a lock all get the same code here; the lockout
      // check tells a lock apart.
      if (!account || !tryPassword(account, password)) return { code: 1000601 }
      const { xml, ...result } = account.record
      return { code: 0, result, xml }
    },

    '/api/merchant/deleteLoginFailRecord': () => ({ code: 0 }),

    '/api/posPlat/pos/info'({ unionMerchantId }) {
      const account = ofMerchant(unionMerchantId)
      if (!account) return { code: 1, errmsg: 'pos设备和商户不匹配' }
      // A missing payment status counts as 6, and any other status gives no payment number: with
      // 6, the id 800421 gives 89833020800421. The merchant's settings are spread after the
      // defaults, so they replace them.
      return {
        code: 0,
        outMerchantId: (account.merchant?.statuses?.pay ?? 6) === 6 ? `89833020${unionMerchantId}` : '',
        mchntFullName: merchantNameOf(account),
        platform: platformCodeOf(account),
        merchant_config: {
          pos_trans_2_invoice_direct: '0',
          pos_only_trans_2_invoice: '0',
          ...settings[unionMerchantId],
        },
        invoice_status: account.merchant?.invoiceStatus ?? '2',
        level_1: 101,
        needReUpload: 0,
      }
    },
    '/api/pos/key': () => ({ code: 0 }),

    // A merchant whom another app hands over
    '/api/posPlat/syn/posdevice': () => ({ code: 0 }),
    '/api/merchant/id/detail'({ merchantId }) {
      const account = ofMerchant(merchantId)
      return account ? { code: 0, result: account.record } : NO_MERCHANT
    },
    '/api/merchant/merchantSearchRe'({ merchantid, nsrsbh }) {
      // The comparison is strict and the record's id is turned into text, so merchantid has to be
      // a string.
      const account = accounts.find(
        (a) => a.platform === 'partner' && (a.record.nsrsbh === nsrsbh || String(a.record.qdMerchantId) === merchantid),
      )
      if (!account) return NO_MERCHANT
      const { record } = account
      // The name and tag come last, so they win over fields of the same name in the XML output.
      return { code: 0, result: { ...record.xml.body.output, yyzzmc: record.name, tag: record.tag } }
    },

    '/api/vovudOru/getStaffInfo': ({ id }) => {
      const staff = accounts.find(({ record }) => String(record.id) === String(id))
      return staff ? { code: 0, result: staff.record } : { code: 404, des: '没有这个员工' }
    },

    // The partner mall
    '/api/jsqdmall/rizi/register': ({ outMerchantId }) => ({ code: 0, token: `Bearer mall-${outMerchantId}` }),
  }
}
