/*
 * Turns the name, price and rate of a goods record into display text.
 */
import { PercentValue, toDecimal2 } from '@/ui/amounts'
import type { GoodsRecord } from './goods'

export function shownName({ spmc }: GoodsRecord): string {
  const characters = Array.from(spmc)
  // A name of 18 characters stays whole, while one of 19 keeps its first 15.
  return characters.length > 18 ? `${characters.slice(0, 15).join('')}…` : spmc
}

export const shownPrice = ({ dj }: GoodsRecord) => toDecimal2(dj).replace(/\B(?=(\d{3})+\.)/g, ',') || '—'

export const shownRate = ({ sl }: GoodsRecord) => PercentValue(Number(sl) || 0)
