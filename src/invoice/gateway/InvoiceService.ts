import type { Code } from '@/account/user'
import type { ServerReply } from '@/services/RequestSrvData'

/** The road to the invoice back end. Its promises reject when there's no answer. */
export const InvoiceService = {
  qyxz: (_fields: { merchantid?: Code; jsbh: string }): Promise<ServerReply> =>
    Promise.reject(new Error('not built yet')),
}
