import type { Code } from '@/session/user'
import type { FailureWording } from '../ask'

export type Fields = Record<string, unknown>

/** The names in a list such as 'jsbh fplxdm'. */
export type FieldName<List extends string, Found = never> = List extends `${infer First} ${infer Rest}`
  ? FieldName<Rest, Found | First>
  : Found | List

/** A record that may have these fields. */
export type OptionalFields<List extends string> = { [name in FieldName<List>]?: unknown }

/** The fields of a request: those that it must have, and those that it may have. */
export type RequestFields<Required extends string, Optional extends string = never> = Record<
  FieldName<Required>,
  unknown
> &
  OptionalFields<Optional>

/** A response body. `code` 0 is success and `des` the message; the rest is there after a success only. */
export type ServerReply<Body = {}> = { code?: Code; des?: string } & Partial<Body>

/** What the request layer resolves with when no readable response came. */
export const NO_CONNECTION = { code: 10000, des: '网络异常，请稍候重试' }
/** What it resolves with when the request wasn't sent, because it needs a login or the full mode. */
export const NOT_SENT = { code: 'notSent' }

/** A number or a text that isn't empty, as codes and ids are. */
export const isCode = (value: unknown): value is Code =>
  typeof value === 'number' || (typeof value === 'string' && !!value)

/** For a `read`: makes the response count as lost when a part that must be there isn't. */
export function required<T>(value: T | null | undefined | false | ''): T {
  if (!value) throw new Error('Unreadable response')
  return value
}

/** Most operations answer the number 0, some its text; where only the number counts, pass `isZero` as `done`. */
export const isDone = ({ code }: ServerReply) => code === 0 || code === '0'
export const isZero = ({ code }: ServerReply) => code === 0

/**
 * The fields by which an operation tells success, each with its value or with true where being there is enough.
 * One of them must be in a response, or it counts as lost. With no field at all, any JSON is a success.
 */
export type SuccessRule = Record<string, number | true>

/** How the responses of an operation are read. */
export interface ReplyRules {
  /** `{ code: 0 }` unless the operation says otherwise. */
  success?: SuccessRule
  words?: FailureWording
}

/** A pending request. It carries its operation's rules for `ask`. */
export type PendingRequest<Reply> = Promise<Reply> & { rules?: ReplyRules }

export const withRules = <Reply>(response: Promise<Reply>, rules: ReplyRules): PendingRequest<Reply> =>
  Object.assign(response, { rules })

const BY_CODE: SuccessRule = { code: 0 }

/** A field that is compared with a code must be a code itself. */
const tells = (value: unknown, expected: number | true) =>
  expected === true ? value !== undefined && value !== null && value !== '' : isCode(value)

/** Throws unless the body has a result field: a maintenance page or a Wi-Fi login page has none. */
export function requireReadable<Reply>(body: unknown, success = BY_CODE): Reply {
  const names = Object.keys(success)
  if (!names.length) return (body ?? {}) as Reply
  if (typeof body === 'object' && body && names.some((name) => tells((body as Fields)[name], success[name]!)))
    return body as Reply
  throw new Error('Unreadable response')
}

export function succeeded(reply: Fields, success = BY_CODE): boolean {
  const holds = (name: string) =>
    tells(reply[name], success[name]!) && (success[name] === true || String(reply[name]) === String(success[name]))
  return !Object.keys(success).length || Object.keys(success).some(holds)
}

/** A request that the back end couldn't pass on. It counts as lost, with the back end's reason beside it. */
export class NotRelayed extends Error {}

const REASON_FIELDS = ['errmsg', 'errormsg', 'msg', 'returnmsg']

/** For `words.from`: this field first, then the usual ones. */
export const reasonFirstIn = (field: string) => [field, ...REASON_FIELDS]

/** The reason of a refusal: the first text in these fields, or else in `des`. Some operations send a list of texts. */
export function reasonOf(reply: object, fields: string | string[] = REASON_FIELDS): string {
  const texts = ([] as string[]).concat(fields, 'des').map((name) => {
    const value = (reply as Fields)[name]
    return Array.isArray(value) ? value[0] : value
  })
  return texts.find((text) => typeof text === 'string' && text) ?? ''
}
