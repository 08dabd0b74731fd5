/*
 * Reads transaction records for display: it classifies them by status, gathers their refunds and
 * builds the icon and texts of a list row. `transRow` relies on the small helpers for the invoice
 * mark, the time and the pre-authorisation test.
 */
import { asList } from '@/services/backend/asList'
import type { TransRecord } from '@/services/replies/payments'
import { is, type Code } from '@/session/user'

/** The `ysStatus` of lists and searches without a status filter. */
export const LISTED_STATUSES = 's,r,y,ys,yc,ysc'

export const isPreAuthorisation = ({ txnStatus }: TransRecord) => is(txnStatus, 'y', 'ys', 'yc', 'ysc')

/**
 * Anything but null and undefined counts as invoiced, even an empty text.
 */
export const isInvoiced = ({ fpqqlsh }: Pick<TransRecord, 'fpqqlsh'>) => fpqqlsh !== null && fpqqlsh !== undefined

export const refundsOf = ({ refunds }: TransRecord) => asList(refunds)

/**
 * The trim removes the space that a missing date or time would leave.
 */
export const timeOf = ({ transDate, transTime }: TransRecord) => `${transDate ?? ''} ${transTime ?? ''}`.trim()

/** A Vant icon with its colour. */
export interface WalletIcon {
  icon: string
  iconColor: string
}

const NO_WALLET = { icon: 'balance-o', iconColor: '#8b93a1' }
const WALLET_ICONS = new Map<string, WalletIcon>([
  ['1', { icon: 'alipay', iconColor: '#1677ff' }],
  ['2', { icon: 'wechat-pay', iconColor: '#07a554' }],
  ['3', { icon: 'card', iconColor: '#d4380d' }],
  ['4', { icon: 'gold-coin', iconColor: '#e58a00' }],
  ['5', { icon: 'balance-list', iconColor: '#7a5af5' }],
])

/**
 * `String` lets the number 1 and the text '1' find the same icon. Null and unknown types get the
 * neutral one.
 */
export const walletIconOf = (walletType: Code | null | undefined) => WALLET_ICONS.get(String(walletType)) ?? NO_WALLET

/** The texts of a row in the payment list. */
export function transRow(record: TransRecord) {
  const { txnStatus, walletTypestr = '', txnStatusstr = '', totalSrcAmt } = record
  const figures = { amount: totalSrcAmt ?? '', status: isInvoiced(record) ? '已开票' : '未开票' }
  // Cuts the seconds and the century: "2024-05-06 12:34:56" becomes "2024-05-06 12:34", then
  // "24-05-06 12:34".
  const note = timeOf(record).slice(0, 16).slice(-14)
  if (isPreAuthorisation(record)) return { ...figures, title: `${walletTypestr ?? ''}[${txnStatusstr ?? ''}]`, note }
  if (is(txnStatus, 's', 'r')) return { ...figures, title: walletTypestr, note }
  // A record in any status not handled so far has just its amount and invoice mark, without title
  // or note.
  return txnStatus === 'p' ? { ...figures, title: txnStatusstr, note: '-' } : figures
}
