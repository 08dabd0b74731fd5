/**
 * Lets ten setImmediate turns pass one after another, so chained promises can settle.
 */
export async function flushPromises(): Promise<void> {
  for (let turn = 0; turn < 10; turn++) await new Promise((resolve) => setImmediate(resolve))
}
