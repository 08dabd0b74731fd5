import { hideLoading } from '@/ui/overlay'
import { RequestSrvData, type Fields, type ServerReply } from '../backend/RequestSrvData'
import type { UrlKey } from '../backend/UrlKeyMap'

interface Extras {
  /** A form post unless the row says otherwise. */
  as?: 'post' | 'posts' | 'get'
  /** While this doesn't hold, a call sends nothing and never answers. */
  when?: () => boolean
  /** Fields that the operation sets over the caller's. */
  add?: (fields: Fields) => Fields
}

/** One row of a catalogue: a url key, and what is special about it. */
export function operation<Body = Record<string, any>>(key: UrlKey, { as = 'post', when, add }: Extras = {}) {
  return (fields: Fields = {}): Promise<ServerReply<Body>> => {
    if (when && !when()) {
      hideLoading()
      return new Promise(() => {})
    }
    return RequestSrvData[as]<Body>({ ...fields, ...add?.(fields) }, key)
  }
}
