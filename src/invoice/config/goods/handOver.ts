import { onNewSession } from '@/session/session'

let fromInvoiceAddGoods = false
onNewSession(() => (fromInvoiceAddGoods = false))

/** The add screen sets it when it is left: true when an invoice entry screen had opened it. */
export const setFromInvoiceAddGoods = (value: boolean) => void (fromInvoiceAddGoods = value)

/** Whether an entry screen has to load the goods again. Asking clears the flag. */
export function takeFromInvoiceAddGoods(): boolean {
  const was = fromInvoiceAddGoods
  fromInvoiceAddGoods = false
  return was
}
