import { isMerchant } from '@/session/user'
import { NOT_SENT, type Fields, type PendingRequest, type ServerReply } from '../backend/reply'
import { RequestSrvData, type RequestOptions } from '../backend/RequestSrvData'
import type { UrlKey } from '../backend/UrlKeyMap'

interface Extras extends RequestOptions {
  /** A form post unless the row says otherwise. */
  as?: 'post' | 'posts' | 'get'
  /** While this doesn't hold, a call sends nothing and `ask` resolves as dropped. */
  when?: () => boolean
  /** Fields that the operation sets over the caller's. */
  add?: () => Fields
}

/** For purchases and store bindings: an employee's envelope would replace the store that they name. */
export const MERCHANT_ONLY: Extras = { when: isMerchant }

/** One row of a catalogue. `Body` names what callers read of the reply; a row that changes something types its `Request`. */
export function operation<Body = {}, Request extends object | void = object | void>(
  key: UrlKey,
  { as = 'post', when, add, ...options }: Extras = {},
) {
  return (fields: Request): PendingRequest<ServerReply<Body>> =>
    when && !when()
      ? Promise.resolve({ ...NOT_SENT } as ServerReply<Body>)
      : RequestSrvData[as]<Body>({ ...fields, ...add?.() }, key, options)
}
