/*
 * Looks up and binds printed code cards, with the bindings kept in one Map for as long as the
 * subject lives. The params come back as the string they arrived as, and an empty one marks a
 * blank card.
 */
import type { Subject } from '../subject.ts'

const NO_CARD = { code: 1, errmsg: '码牌不存在' }

/** Printed code cards: MP-1000 is bound, and MP-1001 to MP-1999 are blank. */
export const codeCards: Subject = () => {
  const bound = new Map([['MP-1000', JSON.stringify({ mid: '898330201000021', unionStoreId: '321' })]])
  const exists = (code: string) => /^MP-1\d{3}$/.test(code)

  return {
    '/api/misc/codecard/query': ({ code }) =>
      exists(code) ? { code: 0, data: { code, params: bound.get(code) ?? '' } } : NO_CARD,
    '/api/misc/codecard/edit'({ card_code, params }) {
      if (!exists(card_code)) return NO_CARD
      // A card can be bound once only; a second attempt leaves the first params in place.
      if (bound.has(card_code)) return { code: 1, errmsg: '码牌已被绑定' }
      bound.set(card_code, params)
      return { code: 0 }
    },
  }
}
