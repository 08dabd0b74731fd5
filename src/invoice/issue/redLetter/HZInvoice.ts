import { checkInvoiceDeviceConfig } from '@/invoice/device/prompts'
import { withLinesAsText } from '@/invoice/stored/invoiceRecord'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { go } from '@/ui/navigation'
import { askWith } from '@/ui/popups'
import { once } from '@/ui/waiting'
import DeductionPopup from './templates/DeductionPopup.vue'

/** Asks for the deduction situation and opens the red-letter sheet for this invoice. No button offers it. */
export const HZInvoice = once(async (record: InvoiceRecord) => {
  const { fpdm, fphm, fplxdm, je } = record
  const sqsm = await askWith<string>(DeductionPopup, { fpdm, fphm }, { personal: true })
  if (!sqsm || !checkInvoiceDeviceConfig()) return
  const minuInvoiceInfo = { ...withLinesAsText(record), sqsm }
  await go('HZInvoiceZhuang', { fplxdm, kpje: `-${je}`, isHZInvoice: true, minuInvoiceInfo })
})
