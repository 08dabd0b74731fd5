/*
 * Builds further accounts for the simulated shop, in the record shapes of both platforms.
 * `manager` and `partner` make a record from a few facts and derive its ids from the phone or the
 * taxpayer number; `account` wraps it with the sign-in data, and the list at the end adds the
 * trait that a login branch turns on.
 */
import type { Account } from './shop.ts'

/** The manager of a small shop, as the own platform's login returns it. */
export function manager(phone: string, owner: string, shop: string): Record<string, any> {
  // Phone 13800000005 gives merchant 1000005, user id 10005 and a taxpayer number ending in 00005.
  // Two managers whose phones share the last five digits would share all of these.
  const merchantId = 1000000 + Number(phone.slice(-5))
  return {
    merchantId,
    departID: 100,
    id: merchantId - 990000,
    name: owner,
    phone,
    tel: phone,
    email: '',
    channelId: 7,
    channel_info: { invoicePlat: 1 },
    structID: 11,
    userId: String(merchantId - 990000),
    tag: '',
    merchant_info: {
      merchantid: merchantId,
      name: shop,
      aliasName: shop.slice(0, 4),
      nsrsbh: `91330200MA2DE${phone.slice(-5)}`,
      email: '',
      cellPhone: phone,
      province: 33,
      city: 3302,
      address: '海曙区柳汀街 26 号',
      hasCert: 1,
      protoVersion: '1.2',
      channelId: 7,
      operatorId: 501,
      qdMarked: 0,
      qdMerchantId: '',
    },
  }
}

/**
 * A manager's record turned into an employee's: departID becomes 101, and a store and roles are
 * added. isenable 0 marks the dismissal.
 */
const disabled = {
  ...manager('13800000009', '钱多', '北门水果店'),
  departID: 101,
  storeId: 309,
  store_info: { storeId: 309, storeName: '北门水果店', isManager: 0, manager: 9309, storeStatus: 0 },
  employee_roles: [{ appcode: 'system_pay' }],
  isenable: 0,
}

/** A merchant as the partner's platform returns it. In Ningbo it signs in with its taxpayer number. */
export const partner = (username: string, shop: string, owner: string, nsrsbh: string, orgid = '1304221336041777') => ({
  qdMerchantId: 800300 + Number(nsrsbh.slice(-3, -1)),
  departID: 100,
  name: shop,
  username,
  nsrsbh,
  phone: username,
  tag: '',
  xml: {
    body: {
      output: {
        orgid,
        orgname: shop,
        nsrsbh,
        storeid: '',
        storemc: '',
        userid: 70300 + Number(nsrsbh.slice(-3, -1)),
        username,
        name: owner,
        list: { group: [] },
      },
    },
  },
})

/**
 * The two digits before the last letter give the ids: 10Y makes qdMerchantId 800310 and userid
 * 70310. Without digits there, both would be NaN.
 */
const confirmed = partner('13800000010', '东海渔具行', '郑东', '91330200MA2DEMO10Y')
export const NINGBO_ORGID = '1304221336041001'
const NINGBO = '91330200MA2DEMO12N'
/**
 * The taxpayer number is the username as well, and so ends up as the account's `phone`.
 */
const inNingbo = partner(NINGBO, '甬江茶庄', '方岚', NINGBO, NINGBO_ORGID)

/**
 * An `xml` part in the record decides for the partner's platform. `more` is spread last, so it can
 * replace the password as well as add failures or phones.
 */
export const account = (about: string, record: Record<string, any>, more: Partial<Account> = {}): Account => ({
  about,
  phone: record.phone,
  password: 'demo2026',
  platform: record.xml ? 'partner' : 'own',
  record,
  ...more,
})

/** One account for each branch of the login. */
export const signInAccounts = (): Account[] => [
  account('locked after too many wrong passwords', manager('13800000005', '孙立', '老街面馆'), { failures: 5 }),
  account('on a phone that must be confirmed by SMS', manager('13800000006', '林竹', '青竹书店'), { phones: [] }),
  account('with a password too weak', manager('13800000007', '何秀', '阿秀裁缝铺'), { password: 'abcdef' }),
  account('never signed in, sets a password first', manager('13800000008', '许满', '小满花坊'), { password: '' }),
  account('employee who was dismissed', disabled),
  account("the partner's, on a phone that must be confirmed by SMS", confirmed, { phones: [] }),
  account('served by the tax office', { ...manager('13800000011', '丁永丰', '永丰五金店'), tag: 'taxOffice' }),
  account("the partner's, on the tax office's platform in Ningbo", inNingbo),
]
