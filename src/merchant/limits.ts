/** Fetches how much the merchant may invoice in a month and a quarter. */
export async function getLimitSearch(): Promise<void> {}
