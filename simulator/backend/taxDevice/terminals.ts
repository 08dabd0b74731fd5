/*
 * Answers questions about the device, its terminals, the merchant's login and the seller's data. A
 * password reset takes two documents: SENDMESSAGE sends a code for sh, and CHANGEPWD takes it back
 * under the same sh. What QYXXSZ stores in seller is what QYXXCX returns afterwards.
 */
import { madeUpSecret } from '../../../tools/settings.ts'
import type { Fields } from '../fields.ts'
import { digest, hasPassword } from '../passwords.ts'
import type { Account } from '../shop.ts'
import { refuse, type Documents } from './documents.ts'
import { currentBlank } from './stock.ts'

/**
 * A login name may be the phone, the tax number in nsrsbh or the username. The comparison is
 * strict, so a number does not match the same digits as text.
 */
const holds = ({ phone, record }: Account, name: unknown) => [phone, record.nsrsbh, record.username].includes(name)

/** The device, its merchant's account on the platform, and the seller's data that it prints. */
export const terminalDocuments: Documents = {
  SKPXXCX: ({ skph, nsrsbh, nsrmc, types, goods }) => ({
    sksbbh: skph,
    nsrsbh,
    nsrmc,
    fplxdm: types.join(''),
    swjgdm: '13302030000',
    swjgmc: '国家税务总局宁波市海曙区税务局',
    qysj: '20230301',
    bbh: 'V2.0.20.210407',
    kpjh: '0',
    qylx: '1',
    blxx: '',
    qtkzxx: '',
    default_good: goods.filter(({ mrz }) => mrz === '1').map(({ spmc, sl }) => ({ jsbh: skph, spmc, sl }))[0] ?? '',
  }),
  /** A store has the first device, the merchant all of them. */
  TERMINALMANAGE: ({ terminals }, { searchtype }) => ({
    list: { group: String(searchtype) === '2' ? terminals.slice(0, 1) : terminals },
  }),
  SQSLCX: ({ rates }) => ({ sqslxx: { group: rates.map((sl) => ({ sl })) } }),
  DQFPXX(device, { fplxdm }) {
    // Looking leaves the blank in the stock, so asking twice without an issue between gives the
    // same number.
    const blank = currentBlank(device, fplxdm)
    return blank ? { dqfpdm: blank.fpdm, dqfphm: blank.fphm } : refuse('09D106:没有找到指定的数据', '09D106')
  },
  GETUSERTYPE: ({ userType }) => ({ type: userType }),

  SENDMESSAGE(_device, { sh }, { codes }) {
    codes.send('password', sh)
    return {}
  },
  CHANGEPWD(_device, { sh, type, oldPwd, newPwd, verifyCode }, { accounts, codes }) {
    const account = accounts.find((it) => holds(it, sh))
    if (!account) return refuse('该账号不存在')
    if (type === '0') {
      if (!hasPassword(account, oldPwd)) return refuse('原密码错误')
      account.password = newPwd
      return {}
    }
    // Types other than '0' reset by code and ignore oldPwd and newPwd. The code is taken after the
    // account is found, so an unknown sh does not reach it.
    if (!codes.take('password', sh, verifyCode)) return refuse('验证码错误或已失效')
    account.password = digest(madeUpSecret('NINGBO_RESET_PASSWORD'))
    return {}
  },

  QYXX_GET: ({ counter }) => counter ?? refuse('查无数据'),
  QYXXCX: ({ seller }) => ({ ...seller, ...joined(seller) }),
  QYXXSZ({ seller }, { dz, dh, yh, zh }) {
    // All four fields are replaced together, so a request must also carry the ones that stay the
    // same.
    Object.assign(seller, { dz, dh, yh, zh })
    return {}
  },
}

/** The seller's data as invoices and some screens want it, two texts instead of four. */
export const joined = ({ dz, dh, yh, zh }: Fields) => ({ dzdh: dz + dh, yhzh: yh + zh })
