/*
 * Holds the addresses of the mall's endpoints and sends POST requests. A record gets the token
 * added and goes out as JSON or as a form; a string goes out as it stands, and its XML reply is
 * turned into a record first. Both paths hand the pending reply to `ask`, together with the
 * caller's options. The type guards and `PostDelegate` are helpers that keep no state.
 */
import { SERVER_ENV } from '@/platform/configuration'
import { ask, type AskResult, type AskOptions } from '@/services/ask'
import { encodeForm } from '@/services/backend/formEncoding'
import { send, transmit } from '@/services/backend/http'
import { requireReadable, required, type Fields } from '@/services/backend/reply'
import { PopupTitle } from '../config/PopupTitle'
import { EnvConf } from './env'

const STORAGE_KEY = {
  LOGIN_USER: 'LOGIN_USER',
  BtConected: 'BLUETOOTH_CONNECTED',
  TOKEN: SERVER_ENV.get('TOKEN'),
}

const MallUrlKeyMap = {
  HomeSkuList: `${EnvConf.URL}/api/mall/sku/list`,
  SkuDetail: `${EnvConf.URL}/api/mall/sku/detail`,
  SearchSku: `${EnvConf.URL}/api/mall/sku/search`,
  QueryOrders: `${EnvConf.URL}/api/mall/query/settlements`,
  QueryApps: `${EnvConf.URL}/api/mall/query/applications`,
  SubmitOrder: `${EnvConf.URL}/api/mall/submit/order`,
  SubmitProductCart: `${EnvConf.URL}/api/mall/submit/productCart`,
  AliPayParams: `${EnvConf.PAY_URL}/api/pay/app`,
  AliPayCallback: `${EnvConf.URL}/callback/trans`,
  ShengPayH5: EnvConf.H5_CASHIER,
}
export type MallUrlKey = keyof typeof MallUrlKeyMap

/**
 * Looking the key up in a Map keeps inherited names such as "toString" from matching. An unknown
 * key gives an empty string, not an exception.
 */
export const getServerUrl = (key: string) => new Map(Object.entries(MallUrlKeyMap)).get(key) ?? ''

/**
 * Also true for null and for arrays, which is why `isObject` excludes both.
 */
const isPlainObject = (value: unknown) => typeof value === 'object'
export const isString = (value: unknown): value is string => typeof value === 'string'
/** @public */
export const isNonEmptyArray = (value?: unknown) => Array.isArray(value) && value.length > 0
export const isObject = (value: unknown): value is Fields => isPlainObject(value) && !!value && !Array.isArray(value)
export const isEmptyObject = (value: unknown) => isObject(value) && !Object.keys(value).length

const castJsonToForm = encodeForm

export type BodyKind = 'JSON' | 'FORM' | 'XML'

const CONTENT_TYPES = { JSON: 'application/json', FORM: 'application/x-www-form-urlencoded', XML: 'application/xml' }
const WORDS = { from: 'des', lost: PopupTitle.NetworkException, noReason: PopupTitle.NetworkException }

/** Posts a record with the token, or the text of an XML document. An XML reply is its `output` element. */
export function doHttpPost<Result = Fields>(
  url: string,
  params: Fields | string,
  headers: Record<string, string>,
  kind: BodyKind,
  options: Pick<AskOptions<Fields, Result>, 'read' | 'wanted'> = {},
): Promise<AskResult<Result>> {
  const request = { method: 'POST', headers, contentType: CONTENT_TYPES[kind] } as const
  if (isString(params)) {
    const output = transmit(url, { ...request, body: params }).then(outputOf)
    return ask(output, {
      ...options,
      words: WORDS,
      // By now each element is a record, so the code is compared through its `text`:
      // `<returncode>0</returncode>` has become `{ text: '0' }`.
      done: ({ returncode }) => (required(returncode) as Fields).text === '0',
    })
  }
  // The token comes last, so it replaces a `token` given in `params`. The caller's record stays
  // unchanged.
  const fields = { ...params, token: STORAGE_KEY.TOKEN }
  const body = kind === 'JSON' ? JSON.stringify(fields) : castJsonToForm(fields)
  const reply = send(url, { ...request, body }).then((it) => requireReadable<Fields>(it))
  return ask(reply, { ...options, words: WORDS })
}

function outputOf(xml: string): Fields {
  const document = new DOMParser().parseFromString(xml, 'application/xml')
  // `parseFromString` doesn't throw on malformed XML; it returns a document that contains a
  // `parsererror` element. This check must therefore come before the content is read.
  required(!document.querySelector('parsererror'))
  return compact(required(document.querySelector('business > body > output')))
}

/** Each child element is a field, a list when it is repeated. An element without children has its `text`. */
function compact(element: Element): Fields {
  if (!element.children.length) return { text: element.textContent }
  // Without a prototype, an element named `constructor` isn't mistaken for one that was read
  // earlier.
  const record: Fields = Object.create(null)
  for (const child of Array.from(element.children)) {
    const earlier = record[child.tagName]
    // For three `row` elements the field grows from a to [a, b] to [a, b, c], because `concat`
    // flattens the list so far. A single `row` stays a plain record, so readers must accept both
    // shapes.
    record[child.tagName] = earlier ? ([] as unknown[]).concat(earlier, compact(child)) : compact(child)
  }
  return record
}

/** Runs `fn` unless the delegate is empty, or its function `<name>Before` refuses. */
export function PostDelegate<Data>(delegate: Fields | undefined, name: string, data: Data, fn?: (data: Data) => void) {
  // Only an empty record stops here. With `undefined` as the delegate there is no gate, and `fn`
  // runs.
  if (isEmptyObject(delegate)) return console.debug('__delegate isEmptyObject ')
  // Sees own data properties only: an inherited gate or one defined by a getter counts as absent,
  // and `fn` runs.
  const gate: unknown = delegate && Object.getOwnPropertyDescriptor(delegate, `${name}Before`)?.value
  if (typeof gate !== 'function' || gate.call(delegate)) fn?.(data)
}
