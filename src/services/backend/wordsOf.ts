import { NO_CONNECTION, type ServerReply } from './RequestSrvData'

/** The back end's own words in one field of its reply. Without any, a failure passes for a lost connection. */
export function wordsOf(reply: ServerReply, field: string, otherwise = reply.des || NO_CONNECTION.des): string {
  const words: unknown = reply[field]
  return typeof words === 'string' && words ? words : otherwise
}
