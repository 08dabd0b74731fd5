import { decodeFplxdm, getFplxdeArr } from '@/invoice/gateway/invoiceDictionary'
import { is, isNingboUser, isVaziPlat, type Code } from '@/session/user'

/** Type codes come as a list, separated by commas, or run together. */
export const typeCodes = (given: string[] | string | null = []): string[] =>
  Array.isArray(given) ? given : given?.includes(',') ? getFplxdeArr(given) : decodeFplxdm(given)

const CLOUD_PRINTER = '1'
const BOX = '2'

/** The names of the offered types that a device of this kind can issue, one on each line. */
export function typeLines(devicetype: Code, offered: string[]): string {
  const isPrinter = is(devicetype, CLOUD_PRINTER)
  const isServer = !is(devicetype, CLOUD_PRINTER, BOX)
  const lines: [fplxdm: string, name: string, canIssue: boolean][] = [
    ['025', '增值税普通发票（卷式）', isPrinter || (isServer && !isNingboUser())],
    ['026', '增值税普通发票（电子发票）', true],
    ['007', '增值税普通发票（平推票）', !isPrinter],
    ['004', '增值税专用发票（平推票）', !isPrinter],
    ['028', '增值税专用发票（电子）', !isPrinter && isVaziPlat()],
  ]
  return lines
    .filter(([fplxdm, , canIssue]) => canIssue && offered.includes(fplxdm))
    .map(([, name]) => name)
    .join('\n')
}
