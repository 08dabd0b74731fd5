// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reads the shown tax-office application again. */
export const getDetail = (_fpqqlsh: string) => {}

/** The newest message of each kind, as cards on the home page. */
export const MessageCards = () => null

/** The search over payments, invoices and orders. */
export const showSearchModal = () => {}

/** Issues an invoice on a SIM-key device, for this payment or for an amount that it asks for. */
export const simkeyInvoice = (_payment: { item?: string | number; order_no?: string }) => {}

/** Asks the merchant to let a salesman issue invoices in the shop's name. */
export const showAuthConfirmModal = () => {}

/** A message that asks for an authorisation. */
export interface AuthRequest {
  message: string
  title: string
  extras: Record<string, any>
  type: string
  bigType: string
}

/** Asks the merchant for the authorisation that a message wants, such as a credit check. */
export const showAuthConfirmComModal = (_request: AuthRequest) => {}
