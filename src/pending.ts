// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reports the tax period when it is due. */
export const autoQueryCBResult = { queryCB: () => {} }

/** Checks the tax device and the right to issue. */
export const autoCheckFunction = { checkFunction: () => {} }

/** The search over payments, invoices and orders. */
export const showSearchModal = () => {}

/** Asks whether to print what waited for a printer, when the user comes back from connecting one. */
export const checkForReprintSimkeyInvoice = (_cameBackFrom: string | undefined) => {}
