/*
 * Prints paper invoices and their goods lists through the back end. printInvoice sends a single
 * request by serial number, while printInvoiceOrList first asks the user what to print and leaves
 * the invoice itself to a function of the caller. printInvoiceVazi joins the two for the
 * confirmation.
 */
import { linesOf } from '@/invoice/stored/invoiceRecord'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { CommonTools } from '@/services/CommonTools'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { withLoading } from '@/ui/overlay'
import { askWith, NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { printLog, type PrintOrigin } from './printOrigin'
import { LINES_PER_SHEET } from './sheets'
import PrintChoice from './templates/PrintChoice.vue'

/** Has the back end print a paper invoice. */
export const printInvoice = once(async (fpqqlsh: string, from: PrintOrigin) => {
  const answer = await askBackEnd(InvoiceService.print, fpqqlsh, {
    loading: true,
    alert: NOTICE,
    words: { refused: '打印失败' },
    // Only the confirmation logs a failure here; for the other screens the function returns
    // undefined. The description is the text of the failure.
    log: ({ text }) =>
      from === 'confirmation'
        ? { ...printLog(from, '打印发票失败'), description: text, refer: { fpqqlsh } }
        : undefined,
  })
  if (answer.outcome === 'done') CommonTools.showPopup('打印成功')
})

const WORDS = {
  confirmation: { loading: '打印中...', printed: '清单已打印', failed: '打印发票失败' },
  detail: { loading: '补打中...', printed: '清单已补打', failed: '补打发票失败' },
}

/** Asks whether to print the invoice or its goods list. The invoice is printed by `print`, which gets the device. */
export const printInvoiceOrList = once(
  async (record: InvoiceRecord, from: keyof typeof WORDS, print: (jsbh: string) => Promise<unknown>) => {
    const { fpqqlsh, fplxdm, fphm, fpdm } = record
    const { loading, printed, failed } = WORDS[from]
    // A record without a device number falls back to the stored device, and to an empty text when
    // there is none either.
    const jsbh = record.jsbh || storedDevice().device || ''
    const hasList = linesOf(record).length >= LINES_PER_SHEET
    const choice = await askWith<'invoice' | 'list'>(PrintChoice, { hasList }, { personal: true })
    // The overlay text is empty for the confirmation; printInvoice, which printInvoiceVazi passes
    // as `print`, requests its own loading display.
    if (choice === 'invoice') await withLoading(from === 'detail' ? loading : '', () => print(jsbh))
    // Ends here after the invoice was printed, and also when the popup was closed without a
    // choice. Only the goods list needs the request below.
    if (choice !== 'list') return

    const answer = await askBackEnd(
      InvoiceService.fpqddy,
      { jsbh, fplxdm, fphm, fpdm },
      {
        loading,
        alert: true,
        words: { refused: '网络错误' },
        log: { ...printLog(from, failed), description: '网络请求失败', refer: { fpqqlsh } },
      },
    )
    if (answer.outcome === 'done') CommonTools.showPopup(printed)
  },
)

/** Platform 11 prints through the back end what other platforms send to a print terminal. */
export const printInvoiceVazi = (fpqqlsh: string, record: InvoiceRecord) =>
  printInvoiceOrList(record, 'confirmation', () => printInvoice(fpqqlsh, 'confirmation'))
