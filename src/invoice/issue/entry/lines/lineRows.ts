import type { InvoiceLine } from '@/invoice/form/invoiceForm'
import { lineName, toPercent, toPrice } from '@/invoice/form/lineMath'
import { toDecimal2, toDecimal6 } from '@/ui/amounts'

/** The texts of a line's row. A net price is always written with 6 decimals. */
export function lineRow(line: InvoiceLine, fplxdm: string, net = false) {
  const price = toPrice(line.dj, fplxdm)
  return {
    line,
    name: lineName(line),
    price: net ? toDecimal6(price) : price,
    amount: toDecimal2(line.je),
    lacksAmount: !Number(line.je),
    rate: toPercent(line.sl),
    discount: line.fphxz === 2 ? toDecimal2(line.zkelectgroodsobj?.je) : '',
  }
}
