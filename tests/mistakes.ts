import type { InvoiceLine } from '@/invoice/form/invoiceForm'
// Never run: `npm test types` fails when one of these mistakes compiles again.
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askTwin } from '@/invoiceGateway/askTwin'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { LocalStore } from '@/platform/LocalStore'
import { showDialog } from '@/ui/dialogs'
import { go } from '@/ui/navigation'

export async function mistakes(line: InvoiceLine): Promise<unknown[]> {
  const blank = await askTwin('DQFPXX', { jsbh: '', fplxdm: '' })
  const printed = await askBackEnd(InvoiceService.print, '')
  const voiding = { zflx: 0, zfr: '', jsbh: '', fplxdm: '', fpdm: '' }
  return [
    // @ts-expect-error a misspelt field of a twin
    askTwin('DQFPXX', { jsbhh: '', fplxdm: '' }),
    // @ts-expect-error and of its reply
    blank.outcome === 'done' && blank.reply.dqfphmm,
    // @ts-expect-error a misspelt field of a row that writes
    askBackEnd(InvoiceService.fpzf, { ...voiding, fphmm: '' }),
    // @ts-expect-error a member that the row doesn't name
    printed.outcome === 'done' && printed.reply.data,
    // @ts-expect-error a missing path parameter
    go('invoiceDetailsView'),
    // @ts-expect-error a misspelt prop
    showDialog('reportDatePickModal', { aply: () => {} }),
    // @ts-expect-error a prop for a dialog without any
    showDialog('loginmodal', { account: '' }),
    // @ts-expect-error a misspelt field of a line
    line.jee,
    // @ts-expect-error a key that isn't in the table
    LocalStore.get('uuidd'),
  ]
}
