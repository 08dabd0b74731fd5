// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reports the tax period when it is due. */
export const autoQueryCBResult = { queryCB: () => {} }

/** Tells the back end that a promotion was opened. */
export const promotions = { reportMerchantPromote: (_messageId: string) => {} }

/** Checks the tax device and the right to issue. */
export const autoCheckFunction = { checkFunction: () => {} }
