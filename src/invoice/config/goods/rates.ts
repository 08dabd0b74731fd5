import { toDecimal6 } from '@/ui/amounts'

export const ZERO_RATE = '0.00'

/** A rate as devices want it: an absent one is zero, and a tenth has two decimals like the others. */
export const writtenRate = (sl: string) => (Number(sl) === 0 ? ZERO_RATE : sl === '0.1' ? '0.10' : sl)

/** The rates in a record's `kysl`, in its order. */
export const usableRates = (kysl: string) =>
  kysl
    .split('、')
    .filter((rate) => rate.trim())
    .map((rate) => (Number(rate) === 0 ? ZERO_RATE : rate))

export const uniqueRates = (rates: string[]) =>
  rates.filter((rate, at) => rates.findIndex((other) => Number(other) === Number(rate)) === at)

/** Two decimals, and more where the rate has them: 1.5 % must not become 2 %. */
const fractionOf = (percent: string) => toDecimal6(Number.parseFloat(percent) / 100).replace(/0{1,4}$/, '')

/** The rates in a text such as "5%、3%". Words among them, such as "免税", are no rates. */
const percentRates = (percents?: string | null) => (percents ?? '').split('、').map(fractionOf).filter(Boolean)

/** What new goods of a catalogue code may be taxed at. */
export const codeRates = (ZZSSL?: string) => uniqueRates([ZERO_RATE, '0.03', ...percentRates(ZZSSL)])

/** The base rates with those that a preferential policy brings. */
export const ratesWithPolicy = (base: string[], SL?: string) =>
  SL ? uniqueRates([...base, ...percentRates(SL)]).sort() : base
