// How the mall's components read their properties.
import type { Numeric } from '../api/records'

/** "1" or "0", also as a number or a boolean. */
export type FlagProp = string | number | boolean

export const isOn = (flag: FlagProp | undefined) => Number(flag) === 1

/** A length on a page that is 750 wide, as CSS. */
export const units = (length: Numeric = 0) => `${Number.parseFloat(String(length)) / 7.5}vw`

export interface Margins {
  containerMarginTop?: Numeric
  containerMarginRight?: Numeric
  containerMarginBottom?: Numeric
  containerMarginLeft?: Numeric
}

export const cssSides = (...lengths: (Numeric | undefined)[]) => lengths.map(units).join(' ')

export const marginOf = (props: Margins) =>
  cssSides(props.containerMarginTop, props.containerMarginRight, props.containerMarginBottom, props.containerMarginLeft)
