import { asList } from '@/services/backend/asList'

/** The message for a lost response to an order change: the change may have been made. */
export const RESULT_UNKNOWN = '结果未知，请核对订单'

/** The records in the JSON text of a list. Nothing when the text is anything else. */
export function readList<Row>(text: unknown): Row[] | undefined {
  try {
    const value: unknown = typeof text === 'string' ? JSON.parse(text) : text
    const rows = asList<Row>(value)
    return typeof value === 'object' && rows.every((row) => typeof row === 'object') ? rows : undefined
  } catch {
    return undefined
  }
}
