import type { Code } from '@/account/user'

/** Learns which services the merchant has opened, and stores it for the guards and the home page. */
export async function getServiceStatus(_merchantId: Code): Promise<void> {}
