import type { Code } from '@/session/user'
import { go } from '@/ui/navigation'

/** How the entry screen is opened. A record's `groups` may be JSON text or a list. */
export interface EntryOpening {
  fplxdm: string
  /** The amount of a payment, an order or an application, or "-" and the total of the invoice to reverse. */
  kpje?: Code | null
  order_no?: string | null
  /** "trans" a payment, "order" a take-out order. */
  order_type?: Code | null
  /** A self-service invoice, whose buyer fills in the rest behind a QR code. */
  isCodeInvoice?: boolean
  /** With `copyInvoiceInfo`: the pre-application is replaced and not copied. */
  isEditInvoice?: boolean
  /** "08" refined oil. */
  tspz?: string
  /** The self-service invoice to convert. */
  invoiceDetailInfo?: object | ''
  /** The invoice to copy or edit, or the buyer's application. */
  copyInvoiceInfo?: object
  /** The invoice to reverse, with the number of its red-letter sheet as `xxdbh`. */
  minuInvoiceInfo?: object
  /** Code and number of the invoice to reverse, in case its record lacks them. */
  fpdm?: string
  fphm?: string
}

/** Opens the entry screen with a new form. Only `invoiceIssued` reports a buyer's application as invoiced. */
export const openEntry = (opening: EntryOpening, state: 'invoiceJuan' | 'invoiceIssued' = 'invoiceJuan') =>
  go(state, { ...opening, datestamp: Date.now() })
