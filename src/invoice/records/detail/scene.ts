import type { FailureLog } from '@/services/ask'
import type { Fields } from '@/services/backend/reply'
import type { InvoiceRecord } from '@/services/replies/invoices'

export const INVOICE_DETAIL_SCENE = 'invoiceDetailsViewCtrl'

/** A cloud-log entry of the invoice detail. */
export const detailLog = (title: string, refer: Fields, description?: string): FailureLog => ({
  service: 2,
  level: 5,
  scene: INVOICE_DETAIL_SCENE,
  title,
  refer,
  description,
})

/** How the detail was opened: by serial number, by code and number, or with neither on the record that is at hand. */
export interface DetailParams {
  fpqqlsh?: string | null
  fphm?: string | null
  fpdm?: string | null
  /** The number of a red-letter information sheet for this invoice. */
  xxdbh?: string | null
  record?: InvoiceRecord
}

export const namesInvoice = ({ fpqqlsh, fphm, fpdm }: DetailParams) => !!(fpqqlsh || fphm || fpdm)
