import { decodeFplxdm, invoiceDictionary } from './invoiceDictionary'

const LINES = [
  ['026', '增值税普通发票（电子）'],
  ['007', '增值税普通发票（平推票）'],
  ['025', '增值税普通发票（卷式）'],
  ['004', '增值税专用发票（平推票）'],
  ['028', '增值税专用发票（电子）'],
] as const

/** Makes the type codes of a device ready to choose from and to show. */
export const kvInvoiceOpFactory = {
  fplxStrToArr: (run?: string) =>
    decodeFplxdm(run)
      .filter(invoiceDictionary.isSupportFplx)
      .map((fplxdm) => ({ fplxdm, fplxName: invoiceDictionary.fplxdmMapNameByType(fplxdm)! })),

  /** One line for each type, in an order of its own. */
  fplxHtml: (fplxes: string | string[]) =>
    LINES.filter(([code]) => fplxes.includes(code) && invoiceDictionary.isSupportFplx(code))
      .map(([, line]) => line)
      .join('\n'),
}
