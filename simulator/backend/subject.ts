import type { Fields } from './fields.ts'
import type { Shop } from './shop.ts'

/** What one address answers: a record becomes JSON, a text stays text, a Response goes out as it is. */
export type Answer = (fields: Fields, request: Request) => unknown

/** One subject of the back end: it shares the shop with the others, and keeps what is only its own. */
export type Subject = (shop: Shop, tell: (note: string) => void) => Record<string, Answer>
