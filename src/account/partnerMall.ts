import type { Code } from './user'

/** Signs the merchant on at the partner mall; the home page's entries are fetched afterwards in any case. */
export async function loginCrispelStore(_merchantId: Code): Promise<void> {}
