import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'

/** The back end sends codes as numbers or as decimal text. */
export type Code = number | string

export interface Role {
  appcode: string
}

/** The signed-in account as its login left it, stored under `USER_MODEL_BD`. */
export interface UserModel {
  merchantId: Code
  /** 101 an employee; 100, or none, the merchant. */
  departID: Code
  /** "1" an account of our own platform, "0" one of the partner's invoice platform. */
  isKV: Code
  id: Code
  name: string
  storeId: Code
  store_info: { storeId: Code; storeName: string; isManager: Code; manager: Code }
  employee_roles: Role[]
  merchant_info: {
    merchantid: Code
    name: string
    aliasName: string
    nsrsbh: string
    email: string
    cellPhone: string
    province: Code
    city: Code
    address: string
    hasCert: Code
    protoVersion: string | null
    channelId: Code
    operatorId: Code
    qdMarked: Code
    qdMerchantId: Code
  }
  channelId: Code
  channel_info: { invoicePlat: Code }
  structID: Code
  tel: string
  telnumber: string
  phone: string
  email: string
  userId: string
  tag: string
  tjqd_token: string
  qdMerchantId: Code
  nsrsbh: string
  username: string
  xml: {
    orgid: Code
    orgname: string
    nsrsbh: string
    storeid: Code
    storemc: string
    userid: Code
    username: string
    name: string
    list: { group: Role[] }
  }
  outMerchantId: string
  mchntFullName: string
  platform: Code
  showJvBanner: boolean
  source: string
}

export const USER_MODEL = 'USER_MODEL_BD'

// Everything here reads the store at each call: a record that a reply has just written counts at once.

export const user = () => LocalStore.getObject<UserModel>(USER_MODEL)
/** False when the store refuses it. */
export const storeUser = (record: Partial<UserModel>) => LocalStore.setObject(USER_MODEL, record)
export const isSignedIn = () => Object.keys(user()).length > 0

/** Hands the signed-in user to the app's native part, or an empty record when nobody is. */
export const sendUserinfo = () =>
  NativeBridge.tell('setOrGetLocalstorage', 'set', 'logininfo', LocalStore.get(USER_MODEL, '{}'))

// The merchant's ids. The back ends don't agree on which one they want.

/** The login's id, on either platform. For payments, reports, messages, voids and the owner of stored records. */
export const getMerchantId = () => user().merchantId

/** The id in the platform's own merchant record. For invoices and the tax device's configuration. */
export const platformMerchantId = () => seller().unionMerchantId

/** The same, but an account without `isKV` counts as the partner's. For staff, the search and opening services. */
export const unionMerchantId = () => (isOwnPlatform() ? user().merchant_info?.merchantid : user().qdMerchantId)

/** The id on the partner's invoice platform, which a merchant of our own may have too. For device searches. */
export const partnerMerchantId = () => (isPartnerPlatform() ? user().qdMerchantId : user().merchant_info?.qdMerchantId)

/** Whether somebody of another merchant has signed in since: nothing of `owner` may be sent under that account. */
export const isOtherMerchant = (owner: Code | undefined) => isSignedIn() && String(getMerchantId()) !== String(owner)

/** The signed-in merchant as the seller on an invoice: the id on its platform, its name and its taxpayer number. */
export function seller() {
  const { qdMerchantId, name, nsrsbh, merchant_info } = user()
  return isPartnerPlatform()
    ? { unionMerchantId: qdMerchantId, xsfmc: name, xsfnsrsbh: nsrsbh }
    : { unionMerchantId: merchant_info?.merchantid, xsfmc: merchant_info?.name, xsfnsrsbh: merchant_info?.nsrsbh }
}

/** Compares a code of the back end, number or text, with the ones that it may be. */
export const is = (value: Code | undefined, ...codes: string[]) => value !== undefined && codes.includes(String(value))

export const isOwnPlatform = () => is(user().isKV, '1')
export const isPartnerPlatform = () => is(user().isKV, '0')
export const isEmployee = () => is(user().departID, '101')
export const isMerchant = () => isSignedIn() && is(user().departID ?? 100, '100')

export function isStoreManager(): boolean {
  const store = user().store_info
  return !!store && is(store.isManager, '1') && is(store.manager, String(getOperatorId()))
}

/** The merchant platform hands out one role code that the app asks for by number. */
export const userRole = (code: Code) => is(code, '100') && isMerchant()

// By platform, the account's own ids lie in different places; an account of neither platform has none.
const own = <T>(partner: T, ours: T) => (isPartnerPlatform() ? partner : isOwnPlatform() ? ours : undefined)

export const getUnionStoreId = () => own(user().xml?.storeid, user().storeId)
export const getQdStoreId = () => (isPartnerPlatform() ? user().xml?.storeid : undefined) ?? ''
export const getOperatorId = () => own(user().xml?.userid, user().id)
export const getOperatorName = () => own(user().xml?.name, user().name)

// The merchant's invoice platform.
export const isXujiPlat = () => is(user().platform, '1')
export const isNingboPlat = () => is(user().platform, '2', '4')
export const isHuyouPlat = () => is(user().platform, '7')
export const isHangxinPlat = () => is(user().platform, '8')
export const isXujiHangxinPlat = () => is(user().platform, '10')
export const isVaziPlat = () => is(user().platform, '11')
/** The newer platforms speak JSON instead of the XML pass-through. */
export const newInvoicePlat = () => is(user().platform, '1', '7', '8', '11')
/** The partner's accounts have the code beside their record, where it outlives them and says nothing of our own. */
export const isHX = () =>
  isPartnerPlatform() ? String(LocalStore.getObject('platform')) === '10' : isXujiHangxinPlat()

// The merchant's group.
export const isTaxOfficeUser = () => user().tag === 'taxOffice'
export const isCpyUser = () => user().tag === SERVER_ENV.CPYTAG
export const isRiziUser = () => user().tag === SERVER_ENV.JSQDTAG
export const isFujianUser = () => user().tag === 'fujian'
export const isWangLeDaiUser = () => user().tag === 'wangledai'
export const isNingboUser = () => is(LocalStore.getObject<{ orgid: Code }>('orginfo').orgid, SERVER_ENV.ORGIDNINGBO)
/** A user of the Ningbo platform who shares a tax device with others. */
export const isNBGXUser = () => LocalStore.get('NB_USER_TYPE') === '0'
/** Their platform is retired, so their features are hidden. */
export const isTJZYUser = () => false
export const showJvBanner = () => user().showJvBanner === true

/** 1 invoices, 2 payments, 3 orders. */
export type Right = 1 | 2 | 3
const RIGHTS = { 1: 'system_invoice', 2: 'system_pay', 3: 'system_order' }

/** A merchant holds every right; an employee holds those that the login stored, and none without them. */
export function checkEmployeeJurisdiction2(right: Right): boolean {
  const rights = LocalStore.get('jurStr', isEmployee() ? '' : undefined)
  return right in RIGHTS && (rights === undefined || rights.split(' ').includes(RIGHTS[right]))
}
