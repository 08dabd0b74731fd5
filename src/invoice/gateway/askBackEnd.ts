import { AliLogSrv } from '@/services/AliLogSrv'
import { isDone, type Fields, type ServerReply } from '@/services/backend/RequestSrvData'
import { returnCode } from './returnCode'

/** What became of a question to the tax device or the invoice back end. `text` is what to tell the user. */
export type Answer =
  | { outcome: 'done'; body: Record<string, any> }
  /** The device or the back end said no. */
  | { outcome: 'refused'; text: string; body: Record<string, any> }
  /** The back end could not pass the question on, and may say why. */
  | { outcome: 'notRelayed'; text: string; errmsg: string }
  /** No answer, or none that can be read: nobody knows what was done. */
  | { outcome: 'noConnection'; text: string }

/** How a failure is put into words, for the user and for the cloud log. */
export interface Wording {
  /** Turns the text of a refusal into advice. */
  advise?: (text: string) => string
  /** How it is put that nothing came back. */
  unreached?: string
  /** The title of the cloud-log entry of a failure; without one nothing is logged. */
  logTitle?: string
  /** What else the entry tells, `sceneEntry` first; it gets what was sent, which must not be logged with a password. */
  refer?: (sent: string) => Fields
}

/** Calls an operation of `InvoiceService` and tells how it went. Never rejects. */
export const askBackEnd = <F extends Fields>(
  operation: (fields: F) => Promise<ServerReply>,
  fields: F,
  /** `wordless` when the reason that a refusal gives isn't for the user: it counts as not passed on. */
  { wordless, ...wording }: Wording & { wordless?: boolean } = {},
): Promise<Answer> =>
  settle(JSON.stringify(fields), wording, async () => {
    const reply = await operation(fields)
    if (isDone(reply)) return { outcome: 'done', body: reply }
    const reason = refusalOf(reply)
    return wordless
      ? { outcome: 'notRelayed', text: '', errmsg: reason }
      : { outcome: 'refused', text: reason, body: reply }
  })

/** The back end's reason for a refusal, which goes by several names and sometimes comes as a list. */
export function refusalOf({ errmsg, errormsg, msg }: ServerReply): string {
  const reason = errmsg || errormsg || msg || ''
  return String(Array.isArray(reason) ? (reason[0] ?? '') : reason)
}

/** Takes what becomes of a question, logs a failure and puts it into words. */
export async function settle(sent: string, wording: Wording = {}, ask: () => Promise<Answer>): Promise<Answer> {
  const { advise = (text) => text, unreached = '网络请求失败', logTitle: title, refer = () => ({}) } = wording
  // What can't be read counts as no answer.
  const answer = await ask().catch((): Answer => ({ outcome: 'noConnection', text: '' }))
  if (answer.outcome === 'done') return answer
  const refused = answer.outcome === 'refused'
  const description = refused ? answer.text || '网络请求异常' : unreached
  if (title) void AliLogSrv.logger(2, returnCode.getLogLevel(description), { title, description, refer: refer(sent) })
  return { ...answer, text: refused ? advise(description) : description }
}
