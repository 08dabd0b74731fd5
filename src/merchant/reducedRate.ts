/** Learns whether the reduced levy rate applies to the merchant's tax device. */
export async function getMerchantQyxz(): Promise<void> {}

/** Whether a goods rate of 3 % is invoiced at 1 %. */
export const is3to1 = () => false
