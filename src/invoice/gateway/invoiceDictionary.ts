export type FplxStyle = 'A' | 'B' | 'C'

/** The invoice types and their names. */
export const invoiceDictionary = {
  isSupportFplx: (_fplxdm: string) => false,
  fplxdmMapNameByType: (_fplxdm: string, _style: FplxStyle): string | undefined => undefined,
}
