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
  /** What else the entry tells: first `sceneEntry`, and never a document that holds a password. */
  refer?: Fields
  /** How it is put that nothing came back. */
  unreached?: string
}

/** Sends one document to the tax device and tells how it went. Never rejects. */
export const askDevice = (document: string, call: DeviceCall = {}): Promise<DeviceAnswer> =>
  settle(async () => {
    const pass: typeof InvoiceService.bassby = InvoiceService[call.route ?? 'bassby']
    const reply = await pass(document, call.orgid)
    if (!isDone(reply)) return { outcome: 'notRelayed', text: '', errmsg: refusalOf(reply) }
    const { body } = InvoiceService.transformResponse(reply.xml).business
    const answer = call.within === 'output' ? body.output : body
    return isDone({ code: textOf(answer.returncode) })
      ? { outcome: 'done', body: answer }
      : { outcome: 'refused', text: textOf(answer.returnmsg), body: answer }
  }, call)

/** The same for a question that the back end answers itself, without a document. */
export const askInJson = (question: () => Promise<ServerReply>, call: DeviceCall = {}): Promise<DeviceAnswer> =>
  settle(async () => {
    const reply = await question()
    return isDone(reply)
      ? { outcome: 'done', body: reply }
      : { outcome: 'refused', text: refusalOf(reply), body: reply }
  }, call)

/** The back end's reason for a refusal, which goes by several names and sometimes comes as a list. */
export function refusalOf({ errmsg, errormsg, msg }: ServerReply): string {
  const reason = errmsg || errormsg || msg || ''
  return String(Array.isArray(reason) ? (reason[0] ?? '') : reason)
}

async function settle(
  ask: () => Promise<DeviceAnswer>,
  { advise = (text) => text, logTitle, refer = {}, unreached = '网络请求失败' }: DeviceCall,
): Promise<DeviceAnswer> {
  // What can't be read counts as no answer.
  const answer = await ask().catch((): DeviceAnswer => ({ outcome: 'noConnection', text: '' }))
  if (answer.outcome === 'done') return answer
  const refused = answer.outcome === 'refused'
  const description = refused ? answer.text || '网络请求异常' : unreached
  if (logTitle) void AliLogSrv.logger(2, returnCode.getLogLevel(description), { title: logTitle, description, refer })
  return { ...answer, text: refused ? advise(description) : description }
}
