/*
 * Changes the cashier's amount key by key. The state holds yuan, but the arithmetic runs on whole
 * cents.
 */
import { vibrate } from '@/platform/phone'
import { cashier } from '@/state/cashier'
import { centsOf } from '@/ui/amounts'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'

/**
 * The limit itself is allowed: 1000000.00 yuan passes, one cent more is refused and leaves the
 * amount as it was.
 */
const MOST_CENTS = 100_000_000

export const keyedCents = () => centsOf(cashier.cashier_cashAmt)

function setCents(cents: number): void {
  cashier.cashier_cashAmt = cents / 100
  vibrate(50)
}

const refuseAmount = once(() => showAlert('输入的金额过大'))

/** Digits fill the amount from the cents side. */
export function cashier_keyboardInput(digit: number): void {
  const cents = keyedCents() * 10 + digit
  if (cents > MOST_CENTS) void refuseAmount()
  else setCents(cents)
}

/**
 * Drops the last digit: 12.34 is 1234 cents, which becomes 123, or 1.23.
 */
export const cashier_minusNumber = () => setCents(keyedCents() < 0 ? keyedCents() : Math.floor(keyedCents() / 10))

export const cashier_clearNumber = () => setCents(0)
