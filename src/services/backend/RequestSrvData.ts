import { edition, SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import {
  getOperatorId,
  getOperatorName,
  getUnionStoreId,
  isEmployee,
  isSignedIn,
  isStoreManager,
  user,
} from '@/session/user'
import { encodeForm } from './formEncoding'
import { send, type HttpRequest } from './http'
import {
  NO_CONNECTION,
  requireReadable,
  withRules,
  type Fields,
  type PendingRequest,
  type ReplyRules,
  type ServerReply,
} from './reply'
import { addressOf, type UrlKey } from './UrlKeyMap'

/** The request options of a catalogue row. */
export type RequestOptions = ReplyRules & Pick<HttpRequest, 'timeoutMs'>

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

const WORDS = { lost: NO_CONNECTION.des, noReason: NO_CONNECTION.des }

/** Never rejects: without a readable response, or without an address, it resolves with `NO_CONNECTION`. */
export function request<Body>(
  address: string | undefined,
  { success, words, ...http }: HttpRequest & RequestOptions = {},
): PendingRequest<ServerReply<Body>> {
  const response = (address ? send(address, http) : Promise.reject())
    .then((body) => requireReadable<ServerReply<Body>>(body, success))
    .catch(() => ({ ...NO_CONNECTION }) as ServerReply<Body>)
  return withRules(response, { success, words: { ...WORDS, ...words } })
}

/** The request layer: adds the envelope and sends to the address of a url key. Wait for it with `ask`. */
export const RequestSrvData = {
  /** A JSON post. */
  posts<Body>(fields: Fields, key: UrlKey, options?: RequestOptions) {
    const record = { ...fields, ...employeeFields(), ...envelope(), ...phone(), ...organisation() }
    const contentType = 'application/json;charset=utf-8'
    return request<Body>(addressOf(key), { method: 'POST', body: JSON.stringify(record), contentType, ...options })
  },

  /** A form post, as nearly every operation uses it. */
  post<Body>(fields: Fields, key: UrlKey, options?: RequestOptions) {
    const employee = employeeFields({ operator: !withoutOperator(key), operatorName: true })
    const record = { ...fields, ...employee, ...envelope(), ...organisation(), ...phone() }
    const contentType = 'application/x-www-form-urlencoded'
    return request<Body>(addressOf(key), { method: 'POST', body: encodeForm(record), contentType, ...options })
  },

  /** A query. Without fields the address goes out as it stands. */
  get<Body>(fields: Fields | undefined, keyOrAddress: UrlKey | `http${string}`, options?: RequestOptions) {
    const address = keyOrAddress.startsWith('http') ? keyOrAddress : addressOf(keyOrAddress)
    if (!address || !fields) return request<Body>(address, options)
    const record = { ...fields, ...employeeFields(), ...envelope(), ...organisation(), ...phone() }
    return request<Body>(`${address}?${encodeForm(record)}`, options)
  },

  /** The address alone, to pass it on to the native side or a page. */
  getUrl: (key: UrlKey) => addressOf(key),
}

const page = (host: string, path: string) => (SERVER_ENV.get(host) ?? '') + path

/** Web pages of the back end, which are opened in a browser. */
export const PAGES = {
  order_meituan: page('HOST3', '/binding/meituan/bindOrder'),
  order_elme: page('HOST3', '/binding/eleme/bindpage'),
  order_weimob: page('HOST3', '/binding/weimo/address'),
  getStoreQRCode: page('HOST', '/api/user/stores/getStoreQRCode'),
  ticketBusiness: page('HOST3', '/qd/invoice/register'),
  ticketBusinessApp: page('HOST3', '/api/invoiceBind/invoice/register/app'),
}
