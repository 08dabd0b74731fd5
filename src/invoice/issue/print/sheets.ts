import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'

/** How many goods lines fit on an invoice sheet. More go on a separate goods list. */
export const LINES_PER_SHEET = 8

/** The paper invoices that are printed on sheets, and can have a goods list. */
export const isSheetInvoice = (fplxdm: unknown) => fplxdm === INVOICE_TYPE.ordinary || fplxdm === INVOICE_TYPE.special
