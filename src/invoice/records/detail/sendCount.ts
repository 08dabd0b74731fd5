import { LocalStore } from '@/platform/LocalStore'
import { compactDate } from '@/ui/dates'

const KEY = 'sendCount'

/** Whether this invoice was sent again from this phone, in the last month in which any was. */
export const hasSendMessage = (invoiceKey: string) => !!LocalStore.getObject(KEY)[invoiceKey]?.count

/** The first resend of a month replaces those of the months before. */
export function saveSendCount(invoiceKey: string): void {
  const yearMonth = compactDate(new Date()).slice(0, 6)
  const stored = LocalStore.getObject(KEY)
  const thisMonth = Number(stored.date?.yearMonth) === Number(yearMonth) ? stored : { date: { yearMonth } }
  LocalStore.setObject(KEY, { [invoiceKey]: { count: '1' }, ...thisMonth })
}
