import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { storedOrgid, tokenAndOrgid } from '@/services/backend/backendQuery'
import { encode, encodeForm } from '@/services/backend/formEncoding'
import { send, SLOW_MS, type HttpRequest } from '@/services/backend/http'
import {
  requireReadable,
  withRules,
  type Fields,
  type OptionalFields,
  type FieldName,
  type PendingRequest,
  type ReplyRules,
  type ServerReply,
} from '@/services/backend/reply'
import { employeeFields } from '@/services/backend/RequestSrvData'
import type { Code } from '@/session/user'

export const apiUrl = (host: 'PRO' | 'KORVEL', path: string) => `${SERVER_ENV.get(host)}/api${path}`

/** The application token travels in the query or, where the address has none, in the body. */
export const appToken = () => SERVER_ENV.get('TOKEN')

/** How the invoice back end knows the app; then come the fields of a query. */
const app = (fields: Fields = {}) =>
  Object.entries({ isLedro: 'true', patch_version: LocalStore.get('PATCH_VERSION'), ...fields })
    .map(([name, value]) => `&${name}=${encode(value ?? '')}`)
    .join('')

export const getBaseUrl = (path: string, fields?: Fields) => apiUrl('PRO', path) + tokenAndOrgid() + app(fields)
export const getBaseUrlWithOutOrgid = (path: string) => `${apiUrl('PRO', path)}?token=${appToken()}${app()}`
/** The stored organisation unless one is given; an empty text is sent as such. */
export const getInvoiceSPBMUrl = (path: string, orgid?: Code | null) =>
  `${apiUrl('PRO', path)}?orgid=${encode(orgid ?? storedOrgid())}${app()}`
export const getKorvelMerchantCenterUrl = (path: string) => apiUrl('KORVEL', path) + tokenAndOrgid() + app()

/** Rejects without a readable response. A tax device can take long. */
function request(address: string, http: HttpRequest, rules: ReplyRules = {}): PendingRequest<ServerReply> {
  const response = send(address, { timeoutMs: SLOW_MS, ...http })
  return withRules(
    response.then((body) => requireReadable<ServerReply>(body, rules.success)),
    rules,
  )
}

export const httpPost = (address: string, fields: Fields, rules?: ReplyRules) =>
  request(
    address,
    {
      method: 'POST',
      body: encodeForm({ ...fields, ...employeeFields() }),
      contentType: 'application/x-www-form-urlencoded',
    },
    rules,
  )

type Address = (path: string) => string
/** Turns an operation's arguments into the fields that it sends. */
type Fill<A extends unknown[]> = (...args: A) => Fields

const asGiven = (fields: Fields = {}) => fields

interface Row<A extends unknown[], Body = {}> {
  (...args: A): PendingRequest<ServerReply<Body>>
  /** Types the fields of the request. Every row that changes something does. */
  takes<Request>(): Row<[fields: Request], Body>
  /** Types the reply, and says how it succeeds if not by `code` 0. */
  replies<Reply = {}>(rules?: ReplyRules): Row<A, Reply>
}

/** A row of the catalogue. */
function row<A extends unknown[]>(
  call: (args: A, rules?: ReplyRules) => PendingRequest<ServerReply>,
  rules?: ReplyRules,
) {
  const operation: Row<A> = Object.assign((...args: A) => call(args, rules), {
    takes: () => operation as Row<any, any>,
    replies: (own?: ReplyRules): Row<A, any> => row(call, own),
  })
  return operation
}

/** A form post of the caller's fields, unless the row says what it makes of its arguments. */
export const formPost = <A extends unknown[] = [fields?: Fields]>(
  address: Address,
  path: string,
  fill = asGiven as unknown as Fill<A>,
) => row<A>((args, rules) => httpPost(address(path), fill(...args), rules))

export const jsonPost = (path: string) =>
  row<[fields?: Fields]>(([fields], rules) => {
    const body = JSON.stringify({ ...fields, ...employeeFields({ operator: false }) })
    return request(getBaseUrl(path), { method: 'POST', body, contentType: 'application/json;charset=utf-8' }, rules)
  })

export const getRequest = <A extends unknown[]>(path: string, fill: Fill<A>) =>
  row<A>((args, rules) => request(getBaseUrl(path, fill(...args)), {}, rules))

/** Only the fields of this list, in its order; one that is missing goes out empty. */
export const onlyFields =
  <List extends string>(names: List) =>
  (given: OptionalFields<List>): Fields => {
    const fields: Fields = {}
    for (const name of names.split(' ') as FieldName<List>[]) fields[name] = given[name]
    return fields
  }
