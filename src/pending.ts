// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reads the shown tax-office application again. */
export const getDetail = (_fpqqlsh: string) => {}

/** Issues an invoice on a SIM-key device, for this payment or for an amount that it asks for. */
export const simkeyInvoice = (_payment: { item?: string | number; order_no?: string }) => {}

/** Reloads the order that the open order detail shows. */
export const initOrderDetail = () => {}
