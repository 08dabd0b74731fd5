/** The values of `fplxdm`. */
export const INVOICE_TYPE = {
  /** Special invoice on paper sheets. */
  special: '004',
  /** Ordinary invoice on paper sheets. */
  ordinary: '007',
  roll: '025',
  /** Ordinary electronic invoice. */
  electronic: '026',
  electronicSpecial: '028',
} as const

/** The `tspz` of a refined-oil invoice. */
export const REFINED_OIL = '08'
