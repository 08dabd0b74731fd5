import { userLogin } from '@/account/userLogin'
import { STATUS, STATUS_TEXTS } from '@/invoice/stored/invoiceRecord'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required, type Fields } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { TaxOfficeRecord } from '@/services/replies/taxOffice'
import { isSignedIn } from '@/session/user'
import { textOf } from '@/ui/text'

const REJECTED = '303'

const DELIVERY_TEXTS: Record<string, string | undefined> = {
  0: '待创建',
  1: '已下单',
  2: '确认订单',
  3: '已取货',
  4: '收货',
  8: '拒单',
}

/** A status without leading zeros; empty when it is no number. */
const codeOf = (status: unknown) => /^0*(\d+)$/.exec(textOf(status))?.[1] ?? ''

export const isRejected = ({ status }: TaxOfficeRecord) => codeOf(status) === REJECTED
export const hasFailed = ({ status }: TaxOfficeRecord) => codeOf(status) === STATUS.failed

export const recordStatusText = ({ status }: TaxOfficeRecord) => STATUS_TEXTS[codeOf(status)] ?? ''
export const deliveryText = ({ delivery }: TaxOfficeRecord) => DELIVERY_TEXTS[codeOf(delivery?.status)] ?? '取消订单'

/** In the list, a printed invoice also tells how far its delivery is. */
export const listedStatus = (record: TaxOfficeRecord) =>
  codeOf(record.status) === STATUS.printed && record.delivery
    ? `${recordStatusText(record)},${deliveryText(record)}`
    : recordStatusText(record)

const holds = (value: unknown, text: string): boolean =>
  typeof value === 'object' && value
    ? Object.values(value).some((inner) => holds(inner, text))
    : textOf(value).toLowerCase().includes(text)

/** Whether any value contains the text, in either case. Statuses count by their texts. */
export function matchesSearch(record: TaxOfficeRecord, text: string): boolean {
  const delivery = record.delivery && { ...record.delivery, status: deliveryText(record) }
  return holds({ ...record, status: listedStatus(record), delivery }, text.trim().toLowerCase())
}

export const askRecords = (fields: Fields, wanted: () => boolean) =>
  ask(AccountCenter.getMerchantAppRecord({ ...fields, tax_mark: 1 }), {
    wanted,
    read({ result }) {
      const { list, count } = required(result)
      return { rows: asList(list), count: Number(count) || 0 }
    },
  })

export function askForLogin(): void {
  if (!isSignedIn()) setTimeout(userLogin, 10)
}
