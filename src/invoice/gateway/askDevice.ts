import type { Code } from '@/account/user'
import { AliLogSrv } from '@/services/AliLogSrv'
import { isDone, type Fields, type ServerReply } from '@/services/RequestSrvData'
import { InvoiceService } from './InvoiceService'
import { returnCode } from './returnCode'
import { textOf } from './xml'

/** What became of a question to the tax device. `text` is what to tell the user. */
export type DeviceAnswer =
  | { outcome: 'done'; body: Record<string, any> }
  /** The device said no. */
  | { outcome: 'refused'; text: string; body: Record<string, any> }
  /** The back end could not pass the question on, and may say why. */
  | { outcome: 'notRelayed'; text: string; errmsg: string }
  /** No answer, or none that can be read: nobody knows what the device did. */
  | { outcome: 'noConnection'; text: string }

export interface DeviceCall {
  /** The stored organisation unless one is given; an empty text is sent as such. */
  orgid?: Code
  route?: 'bassby' | 'passby_spbm' | 'accountPassby'
  /** Whether the answer lies in the body itself or in its `output`. */
  within?: 'body' | 'output'
  /** Turns the device's text into advice. */
  advise?: (text: string) => string
  /** The title of the cloud-log entry of a failure; without one nothing is logged. */
  logTitle?: string
  /** What else the entry tells, `sceneEntry` first; it gets what was sent, which must not be logged with a password. */
  refer?: (sent: string) => Fields
  /** How it is put that nothing came back. */
  unreached?: string
}

/** Sends one document to the tax device and tells how it went. Never rejects. */
export const askDevice = (document: string, call: DeviceCall = {}): Promise<DeviceAnswer> =>
  settle(document, call, async () => {
    const pass: typeof InvoiceService.bassby = InvoiceService[call.route ?? 'bassby']
    const reply = await pass(document, call.orgid)
    if (!isDone(reply)) return { outcome: 'notRelayed', text: '', errmsg: refusalOf(reply) }
    const { body } = InvoiceService.transformResponse(reply.xml).business
    const answer = call.within === 'output' ? body.output : body
    return isDone({ code: textOf(answer.returncode) })
      ? { outcome: 'done', body: answer }
      : { outcome: 'refused', text: textOf(answer.returnmsg), body: answer }
  })

/** The back end's reason for a refusal, which goes by several names and sometimes comes as a list. */
export function refusalOf({ errmsg, errormsg, msg }: ServerReply): string {
  const reason = errmsg || errormsg || msg || ''
  return String(Array.isArray(reason) ? (reason[0] ?? '') : reason)
}

/** Takes what becomes of a question, logs a failure and puts it into words. */
export async function settle(sent: string, call: DeviceCall, ask: () => Promise<DeviceAnswer>): Promise<DeviceAnswer> {
  const { advise = (text) => text, logTitle: title, refer = () => ({}), unreached = '网络请求失败' } = call
  // What can't be read counts as no answer.
  const answer = await ask().catch((): DeviceAnswer => ({ outcome: 'noConnection', text: '' }))
  if (answer.outcome === 'done') return answer
  const refused = answer.outcome === 'refused'
  const description = refused ? answer.text || '网络请求异常' : unreached
  if (title) void AliLogSrv.logger(2, returnCode.getLogLevel(description), { title, description, refer: refer(sent) })
  return { ...answer, text: refused ? advise(description) : description }
}
