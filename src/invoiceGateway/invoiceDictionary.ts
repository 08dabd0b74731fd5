import { asList } from '@/services/backend/asList'
import { isVaziPlat } from '@/session/user'
import { INVOICE_TYPE } from './invoiceTypes'

/** Full names (A), the usual ones (B), and short ones (C). */
const NAMES: Record<string, Record<'A' | 'B' | 'C', string>> = {
  [INVOICE_TYPE.special]: { A: '增值税专用发票', B: '增值税专用发票', C: '平推专票' },
  [INVOICE_TYPE.ordinary]: { A: '增值税普通发票', B: '增值税平推普票', C: '平推普票' },
  [INVOICE_TYPE.roll]: { A: '增值税普通发票（卷票）', B: '增值税卷式普票', C: '卷式普票' },
  [INVOICE_TYPE.electronic]: { A: '增值税电子普票', B: '增值税电子普票', C: '电子普票' },
  [INVOICE_TYPE.electronicSpecial]: { A: '增值税电子专用发票', B: '增值税电子专票', C: '电子专票' },
}

/** Any other style counts as the usual one. */
const nameOf = (fplxdm: string, style = 'B') => NAMES[fplxdm]?.[style === 'A' || style === 'C' ? style : 'B']

const supported = () => Object.keys(NAMES).filter((code) => code !== INVOICE_TYPE.electronicSpecial || isVaziPlat())

/** The invoice types and their names. Only one invoice platform issues the electronic special invoice, 028. */
export const invoiceDictionary = {
  hasSupportFplxArr: supported,
  isSupportFplx: (fplxdm: string) => supported().includes(fplxdm),

  /** Names a type whether or not the merchant may issue it. */
  fplxdmMapNameByType: nameOf,

  fplxDic(style?: string): Record<string, string> {
    const names: Record<string, string> = {}
    for (const code of supported()) names[code] = nameOf(code, style)!
    return names
  },
}

/** A run of three-digit type codes, as device details have it. */
export const decodeFplxdm = (run?: string | null): string[] => run?.match(/.{1,3}/g) ?? []

/** Type codes separated by commas, as device searches have them. */
export const getFplxdeArr = (list = ''): string[] => list.split(',').filter(Boolean)

/** Type codes in whichever form they come: a list, a record, separated by commas, or run together. */
export const typeCodes = (given: unknown): string[] => String(asList(given)).match(/\d{3}/g) ?? []

const LINES = [
  [INVOICE_TYPE.electronic, '增值税普通发票（电子）'],
  [INVOICE_TYPE.ordinary, '增值税普通发票（平推票）'],
  [INVOICE_TYPE.roll, '增值税普通发票（卷式）'],
  [INVOICE_TYPE.special, '增值税专用发票（平推票）'],
  [INVOICE_TYPE.electronicSpecial, '增值税专用发票（电子）'],
] as const

/** Makes the type codes of a device ready to choose from and to show. */
export const kvInvoiceOpFactory = {
  fplxStrToArr: (run?: string | null) =>
    decodeFplxdm(run)
      .filter(invoiceDictionary.isSupportFplx)
      .map((fplxdm) => ({ fplxdm, fplxName: invoiceDictionary.fplxdmMapNameByType(fplxdm)! })),

  /** One line for each type, in an order of its own. */
  fplxHtml: (fplxes: string | string[]) =>
    LINES.filter(([code]) => fplxes.includes(code) && invoiceDictionary.isSupportFplx(code))
      .map(([, line]) => line)
      .join('\n'),
}
