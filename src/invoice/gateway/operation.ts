import type { Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { storedOrgid, tokenAndOrgid } from '@/services/backend/backendQuery'
import { encode, encodeForm } from '@/services/backend/formEncoding'
import { send, type HttpRequest } from '@/services/backend/http'
import { employeeFields, type Fields, type ServerReply } from '@/services/backend/RequestSrvData'
import { SERVER_ENV } from '@/services/configuration'

export const api = (host: 'PRO' | 'KORVEL', path: string) => `${SERVER_ENV.get(host)}/api${path}`

/** The application token travels in the query or, where the address has none, in the body. */
export const token = () => SERVER_ENV.get('TOKEN')

/** How the invoice back end knows the app; then come the fields of a query. */
const app = (fields: Fields = {}) =>
  Object.entries({ isLedro: 'true', patch_version: LocalStore.get('PATCH_VERSION'), ...fields })
    .map(([name, value]) => `&${name}=${encode(value ?? '')}`)
    .join('')

export const getBaseUrl = (path: string, fields?: Fields) => api('PRO', path) + tokenAndOrgid() + app(fields)
export const getBaseUrlWithOutOrgid = (path: string) => `${api('PRO', path)}?token=${token()}${app()}`
/** The stored organisation unless one is given; an empty text is sent as such. */
export const getInvoiceSPBMUrl = (path: string, orgid?: Code | null) =>
  `${api('PRO', path)}?orgid=${encode(orgid ?? storedOrgid())}${app()}`
export const getKorvelMerchantCenterUrl = (path: string) => api('KORVEL', path) + tokenAndOrgid() + app()

/** A tax device can take this long. */
const patienceMs = 90_000

/** Sends and gives the reply's body as it came; rejects when there's no answer. */
const ask = (address: string, http?: HttpRequest) => send(address, { patienceMs, ...http }) as Promise<ServerReply>

export const httpPost = (address: string, fields: Fields) =>
  ask(address, {
    method: 'POST',
    body: encodeForm({ ...fields, ...employeeFields() }),
    contentType: 'application/x-www-form-urlencoded',
  })

const httpPostJson = (address: string, fields: Fields) =>
  ask(address, {
    method: 'POST',
    body: JSON.stringify({ ...fields, ...employeeFields({ operator: false }) }),
    contentType: 'application/json;charset=utf-8',
  })

type Address = (path: string) => string
/** Turns an operation's arguments into the fields that it sends. */
type Fill<A extends unknown[]> = (...args: A) => Fields

const asGiven = (fields: Fields = {}) => fields

/** A row of the catalogue: a form post of the caller's fields, unless the row says what it makes of its arguments. */
export const form =
  <A extends unknown[] = [fields?: Fields]>(address: Address, path: string, fill = asGiven as unknown as Fill<A>) =>
  (...args: A) =>
    httpPost(address(path), fill(...args))

export const json =
  (path: string) =>
  (fields: Fields = {}) =>
    httpPostJson(getBaseUrl(path), fields)

export const get =
  <A extends unknown[]>(path: string, fill: Fill<A>) =>
  (...args: A) =>
    ask(getBaseUrl(path, fill(...args)))

/** Only the fields of this list, in its order; one that is missing goes out empty. */
export const only =
  (names: string) =>
  (given: Fields): Fields => {
    const fields: Fields = {}
    for (const name of names.split(' ')) fields[name] = given[name]
    return fields
  }
