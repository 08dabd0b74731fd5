import type { PurchasedGroup } from '@/invoiceGateway/documents/stockReplies'
import { textOf } from '@/ui/text'

const WAITING = '0'
const GPZT_TEXT = new Map([
  [WAITING, '待分发'],
  ['1', '分发中'],
  ['2', '已分发'],
])

export const statusName = (gpzt: unknown) => GPZT_TEXT.get(textOf(gpzt))
export const waitsForEntry = ({ gpzt }: PurchasedGroup) => textOf(gpzt) === WAITING

/** 0 after an entry: the tax office may then refuse the next sync for having nothing left, which needs no alert. */
export const gplrStatus: { value: 0 | 1 } = { value: 1 }

/** The key for `once` while a range is being entered. */
export const entryLock = (fpdm: unknown, first: unknown) => `enter range ${textOf(fpdm)} ${textOf(first)}`
