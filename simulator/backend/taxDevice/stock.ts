/*
 * Keeps a device's blank invoices as number ranges per type. Used-up ranges are passed over, so
 * the first one with numbers left supplies the current blank, and taking it moves next on in
 * place.
 */
import type { Blanks, TaxDevice } from './device.ts'

const numbered = (blanks: Blanks) => ({ fpdm: blanks.fpdm, fphm: String(blanks.next).padStart(8, '0') })
/**
 * Both ends count: next 5 and last 7 leave 3, next 8 leaves 0.
 */
const left = ({ next, last }: Blanks) => last - next + 1
const ofType = ({ blanks }: TaxDevice, fplxdm: unknown) => blanks.filter((it) => it.fplxdm === fplxdm && left(it) > 0)

export const currentBlank = (device: TaxDevice, fplxdm: unknown) => ofType(device, fplxdm).map(numbered)[0]

/** Takes the current blank invoice out of the stock. */
export function takeBlank(device: TaxDevice, fplxdm: unknown) {
  const blank = currentBlank(device, fplxdm)
  if (blank) ofType(device, fplxdm)[0]!.next++
  return blank
}

export const blanksLeft = (device: TaxDevice, fplxdm: unknown) =>
  ofType(device, fplxdm).reduce((sum, blanks) => sum + left(blanks), 0)
