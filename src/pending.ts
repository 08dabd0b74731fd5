// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

/** Reports the tax period when it is due. */
export const autoQueryCBResult = { queryCB: () => {} }

/** Checks the tax device and the right to issue. */
export const autoCheckFunction = { checkFunction: () => {} }
