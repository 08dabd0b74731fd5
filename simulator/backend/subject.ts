import type { Fields } from './fields.ts'
import type { Shop } from './shop.ts'

/** The handler of one address: a record becomes JSON, a text stays text, a Response goes out as it is. */
export type Answer = (fields: Fields, request: Request) => unknown

/** One group of routes. It shares the shop with the other groups and holds its own state. */
export type Subject = (shop: Shop, tell: (note: string) => void) => Record<string, Answer>
