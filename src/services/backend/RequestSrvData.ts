import {
  getOperatorId,
  getOperatorName,
  getUnionStoreId,
  isEmployee,
  isSignedIn,
  isStoreManager,
  user,
  type Code,
} from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { hideLoading } from '@/ui/overlay'
import { edition, SERVER_ENV } from '../configuration'
import { encodeForm } from './formEncoding'
import { send, type HttpRequest } from './http'
import { addressOf, type UrlKey } from './UrlKeyMap'

export type Fields = Record<string, unknown>

/**
 * A reply of the back end. `code` 0 is success, `des` the message; what else an operation answers is there after a
 * success only. A request that got no usable answer resolves with {@link NO_CONNECTION}.
 */
export type ServerReply<Body = Record<string, any>> = { code?: Code; des?: string } & Partial<Body>

export const NO_CONNECTION = { code: 10000, des: '网络异常，请稍候重试' }

/** Most operations answer the number 0, some its text; where only the number counts, compare it yourself. */
export const isDone = (reply: ServerReply) => reply.code === 0 || reply.code === '0'

export const isLost = (reply: ServerReply) => reply.code === NO_CONNECTION.code

/** A success under these keys is one step of a sign-in, which goes on under the same overlay. */
const KEEP_OVERLAY: UrlKey[] = ['checkAccountLockout', 'checkRegisteredAccount', 'EVENT_LOGIN', 'EVENT_LOGIN_QD']

/** Payment reports name their employee in fields of their own, and a store manager's panel shows the whole store. */
const withoutOperator = (key: UrlKey) =>
  key === 'TRANS_STATISTIC' || key === 'TRANS_LIST_VIEW' || (key === 'statisticPanel' && isStoreManager())

/** The signed-in employee, whose store replaces the one that the caller named. */
export const employeeFields = ({ operator = true, operatorName = false } = {}): Fields => ({
  ...(isEmployee() && { unionStoreId: getUnionStoreId() }),
  ...(isEmployee() && operator && { operatorId: getOperatorId() }),
  ...(isEmployee() && operator && operatorName && { operatorName: getOperatorName() }),
})

/** What every request carries, read at the moment of the call. */
const envelope = (): Fields => ({
  appID: edition.appID,
  appCode: '10000',
  appPlat: { ANDROID: '1', IOS: '2' }[LocalStore.get('PLAT', '')] ?? '3',
  token: SERVER_ENV.get('TOKEN'),
  appVersion: LocalStore.get('VERSION'),
  patchVersion: LocalStore.get('PATCH_VERSION'),
})
const organisation = (): Fields => ({ orgid: LocalStore.getObject('orginfo').orgid })
const phone = (): Fields => (isSignedIn() ? { userPhone: user().phone } : {})

/** Sends and takes the overlay down before the caller goes on, unless the answer leaves it to the sign-in. */
export async function request<Body>(
  address: string | undefined,
  http: HttpRequest = {},
  keepsOverlay: (reply: ServerReply) => boolean = () => false,
): Promise<ServerReply<Body>> {
  let reply: ServerReply = { ...NO_CONNECTION }
  try {
    if (address) reply = ((await send(address, http)) as ServerReply | null) ?? reply
  } catch {
    // The reply already says so.
  }
  if (!keepsOverlay(reply)) hideLoading()
  return reply as ServerReply<Body>
}

/** The road to the back end. Every request resolves, whatever becomes of it. */
export const RequestSrvData = {
  /** A JSON post. */
  posts<Body>(fields: Fields, key: UrlKey): Promise<ServerReply<Body>> {
    const record = { ...fields, ...employeeFields(), ...envelope(), ...phone(), ...organisation() }
    const contentType = 'application/json;charset=utf-8'
    return request(addressOf(key), { method: 'POST', body: JSON.stringify(record), contentType })
  },

  /** A form post, as nearly every operation uses it. */
  post<Body>(fields: Fields, key: UrlKey): Promise<ServerReply<Body>> {
    const employee = employeeFields({ operator: !withoutOperator(key), operatorName: true })
    const record = { ...fields, ...employee, ...envelope(), ...organisation(), ...phone() }
    const contentType = 'application/x-www-form-urlencoded'
    return request(
      addressOf(key),
      { method: 'POST', body: encodeForm(record), contentType },
      (reply) => KEEP_OVERLAY.includes(key) && !isLost(reply) && (isDone(reply) || 'loadingHide' in fields),
    )
  },

  /** A query. Without fields the address goes out as it stands. */
  get<Body>(fields: Fields | undefined, keyOrAddress: UrlKey | `http${string}`): Promise<ServerReply<Body>> {
    const address = keyOrAddress.startsWith('http') ? keyOrAddress : addressOf(keyOrAddress)
    if (!address || !fields) return request(address)
    const record = { ...fields, ...employeeFields(), ...envelope(), ...organisation(), ...phone() }
    return request(`${address}?${encodeForm(record)}`)
  },

  /** For whoever hands an address on instead of asking it. */
  getUrl: (key: UrlKey) => addressOf(key),
}

const page = (host: string, path: string) => (SERVER_ENV.get(host) ?? '') + path

/** Pages of the back end that are opened, not asked. */
export const PAGES = {
  order_meituan: page('HOST3', '/binding/meituan/bindOrder'),
  order_elme: page('HOST3', '/binding/eleme/bindpage'),
  order_weimob: page('HOST3', '/binding/weimo/address'),
  getStoreQRCode: page('HOST', '/api/user/stores/getStoreQRCode'),
  ticketBusiness: page('HOST3', '/qd/invoice/register'),
  ticketBusinessApp: page('HOST3', '/api/invoiceBind/invoice/register/app'),
}
