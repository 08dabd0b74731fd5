import type { Code } from './user'

/** Signs in the merchant whom another app hands over, without a password. */
export async function loginFromChannelAuth(_merchantId: Code): Promise<void> {}
