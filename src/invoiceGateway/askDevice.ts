import type { AskResult } from '@/services/ask'
import { requireReadable, withRules } from '@/services/backend/reply'
import type { Code } from '@/session/user'
import { textOf } from '@/ui/text'
import { askGateway, requireRelayed, type GatewayOptions } from './askBackEnd'
import type { XmlElement } from './documents/xml'
import { InvoiceService } from './InvoiceService'

export interface DeviceOptions<Result = XmlElement, Reply = XmlElement> extends GatewayOptions<Reply, Result> {
  /** The stored organisation unless one is given; an empty text is sent as such. */
  orgid?: Code
  route?: 'bassby' | 'passby_spbm' | 'accountPassby'
  /** Whether the reply lies in the document's body itself or in its `output`. */
  within?: 'body' | 'output'
}

const success = { returncode: 0 }

/**
 * Sends one document to the tax device. The answer's `reply` is the body of the device's document. A failed relay is
 * lost, with the back end's `errmsg`.
 */
export function askDevice<Result = XmlElement, Reply = XmlElement>(
  document: string,
  { orgid, route = 'bassby', within, ...options }: DeviceOptions<Result, Reply> = {},
): Promise<AskResult<Result>> {
  const pass: typeof InvoiceService.bassby = InvoiceService[route]
  const response = pass(document, orgid).then((reply) => {
    const { body } = InvoiceService.transformResponse(requireRelayed(reply).xml!).business
    const content = within === 'output' ? body.output : body
    const told = { returncode: textOf(content.returncode).trim(), returnmsg: textOf(content.returnmsg) }
    return requireReadable<Reply>({ ...content, ...told }, success)
  })
  return askGateway(withRules(response, { success, words: { from: 'returnmsg' } }), document, options)
}
