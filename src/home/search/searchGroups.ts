/*
 * Describes what the search covers: payments, invoices and orders, each with its request, the
 * field that holds its number, its look and the screens it opens. The search fetches records
 * through `list`, matches on what `numberOf` reads from them, and hands that same text to `open`.
 * A group holds no state of its own, so results and loading belong to the search.
 */
import { invoiceListView, orderListView, transListView } from '@/guards/guardedScreens'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { sourceIconOf } from '@/orders/takeOut/sourceIcon'
import { walletIconOf } from '@/payment/transRecord'
import type { PendingRequest, ServerReply } from '@/services/backend/reply'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { Right } from '@/session/user'
import { go } from '@/ui/navigation'

export type FoundRecord = Record<string, any>

/** How a record shows: a text, and a Vant icon with its colour. */
export interface ResultStyle {
  text?: string
  icon?: string
  iconColor?: string
}

export interface SearchGroup {
  title: string
  icon: string
  /**
   * The search fetches a group only for an account that has this right, and empties its rows
   * otherwise.
   */
  right: Right
  /** The shortcut to its list has no label in simplified mode. */
  fullModeOnly?: true
  /**
   * The list is typed as unknown, so a caller has to turn it into an array before reading rows.
   */
  list: (fields: object) => PendingRequest<ServerReply<{ result: { list: unknown } }>>
  /**
   * Must name the field whose value `open` expects, since the number that is searched is also the
   * one that opens the record.
   */
  numberField: string
  look: (record: FoundRecord) => ResultStyle
  open: (number: string) => unknown
  openList: () => void
}

const INVOICE_TYPES: Record<string, ResultStyle> = {
  [INVOICE_TYPE.roll]: { text: '卷式发票', icon: 'bill', iconColor: '#e58a00' },
  [INVOICE_TYPE.electronic]: { text: '电子发票', icon: 'balance-list', iconColor: '#1f6feb' },
  [INVOICE_TYPE.ordinary]: { text: '平推普票', icon: 'description', iconColor: '#07a554' },
  [INVOICE_TYPE.special]: { text: '平推专票', icon: 'label', iconColor: '#d4380d' },
}

export const SEARCH_GROUPS: SearchGroup[] = [
  {
    title: '收款',
    icon: 'gold-coin-o',
    right: 2,
    fullModeOnly: true,
    list: StatisticReport.transOfAllStores,
    numberField: 'bizOrderNumber',
    // The icon fields are spread last, so a `text` among them would replace the one given here.
    look: ({ walletType, walletTypestr }) => ({ text: walletTypestr, ...walletIconOf(walletType) }),
    open: (bizOrderNumber) => go('transDetailsView', { bizOrderNumber }),
    openList: transListView,
  },
  {
    title: '开票',
    icon: 'balance-list-o',
    right: 1,
    list: StatisticReport.invoicesOfAllStores,
    numberField: 'fpqqlsh',
    // A type that isn't in the table gets an empty style: the record is still listed, without text
    // or icon.
    look: ({ fplxdm }) => INVOICE_TYPES[fplxdm] ?? {},
    open: (fpqqlsh) => go('invoiceDetailsView', { fpqqlsh }),
    openList: invoiceListView,
  },
  {
    title: '订单',
    icon: 'bag-o',
    right: 3,
    fullModeOnly: true,
    list: StatisticReport.ordersOfAllStores,
    numberField: 'unionOrderId',
    look: ({ orderSource, ordersourcestr }) => ({ text: ordersourcestr, ...sourceIconOf(orderSource) }),
    open: (unionOrderId) => go('orderDetailsView', { unionOrderId }),
    openList: orderListView,
  },
]

/**
 * Always gives a text, so that callers can search and cut it: 1024 becomes '1024', and a missing
 * or null number becomes ''.
 */
export const numberOf = ({ numberField }: SearchGroup, record: FoundRecord) => String(record[numberField] ?? '')
