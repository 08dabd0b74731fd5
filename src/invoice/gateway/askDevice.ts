import type { Code } from '@/account/user'
import { isDone } from '@/services/backend/RequestSrvData'
import { refusalOf, settle, type Answer, type Wording } from './askBackEnd'
import { textOf } from './documents/xml'
import { InvoiceService } from './InvoiceService'

export interface DeviceCall extends Wording {
  /** The stored organisation unless one is given; an empty text is sent as such. */
  orgid?: Code
  route?: 'bassby' | 'passby_spbm' | 'accountPassby'
  /** Whether the answer lies in the body itself or in its `output`. */
  within?: 'body' | 'output'
}

/** Sends one document to the tax device and tells how it went. Never rejects. */
export const askDevice = (document: string, call: DeviceCall = {}): Promise<Answer> =>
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
