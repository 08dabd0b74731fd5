import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import type { EntryParams, EntryMode } from './mode'

/** The state of one visit to the entry screen, shared by its parts. */
export interface Entry {
  form: InvoiceForm
  mode: EntryMode
  /** The parameters as the history keeps them: what is cleared here is gone on a return. */
  params: EntryParams
  /** False once the form is dropped or another has taken its place. */
  isHeld(): boolean
  /** False once the screen is left as well. The confirmation may then be showing the form. */
  isShown(): boolean
}
