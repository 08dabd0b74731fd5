/** "takesLong": the till gives up first, and the customer may still pay. */
export type Behaviour = 'pays' | 'refuses' | 'hasNoMoney' | 'takesLong'

const PAY_CODES = { 1: '287654321098765432', 2: '134567890123456789' }

/** The customer at the counter. */
export function createCustomer() {
  let watch = () => {}
  const customer = {
    does: 'pays' as Behaviour,
    /** "1" Alipay, "2" WeChat. */
    wallet: '2' as '1' | '2',
    /** Payments that the till has given up on. */
    late: [] as { amount: string; pay: () => Promise<void> }[],
    /** What the customer holds before the cashier's scanner. */
    codeFor: ({ type }: { type?: string }): string => (type === 'Receipt_Scan' ? PAY_CODES[customer.wallet] : ''),
    onChange: (listener: () => void) => void (watch = listener),
    changed: () => watch(),
  }
  return customer
}

export type Customer = ReturnType<typeof createCustomer>
