import { REFINED_OIL } from '@/invoice/gateway/invoiceTypes'
import { openEntry } from '@/invoice/issue/form/openEntry'
import { ask, type AskOptions } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { go } from '@/ui/navigation'
import { chooseAction, NOTICE, showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { recordIn, withLinesAsText, type InvoiceRecord } from './invoiceRecord'

/** Opens the detail on a record that is at hand, without a request. */
export const openInvoiceRecord = (record: InvoiceRecord) => go('invoiceDetailsView', { fpqqlsh: '', record })

/** Resolves with the only serial number, or with the one that the user chooses among several. */
export async function chooseInvoice(
  serials: string[],
  title = '请根据发票流水号选择发票记录',
): Promise<string | undefined> {
  if (serials.length < 2) return serials[0]
  const at = await chooseAction(serials.map(String), title)
  return at === undefined ? undefined : serials[at]
}

/** Fetches an invoice that is held over the limit and opens the approval screen on it. */
export const openHeldInvoice = once(async (fpqqlsh: string, log?: AskOptions['log']) => {
  const answer = await ask(AccountCenter.invoiceExcessDetail({ fpqqlsh }), {
    loading: true,
    alert: NOTICE,
    words: { refused: '网络请求失败', lost: '网络请求失败' },
    log,
    read: recordIn,
  })
  if (answer.outcome !== 'done') return
  if (!answer.reply) return void showNotice('未查询到数据')
  void go('uploadAndCheckDetail', { record: answer.reply })
})

/** What a copy and a negative invoice have in common with their invoice. */
export const kindOf = ({ fplxdm, tspz }: InvoiceRecord) => ({ fplxdm, ...(tspz === REFINED_OIL && { tspz }) })

interface Reversal {
  /** The number of the red-letter information sheet. */
  xxdbh?: string
  /** The refund that the negative invoice is for. */
  order_no?: string
  order_type?: string
}

/** Opens the entry screen on the negative invoice that reverses this one. */
export function openNegativeEntry(record: InvoiceRecord, { xxdbh, ...order }: Reversal = {}): Promise<void> {
  return openEntry({
    ...kindOf(record),
    kpje: `-${record.je}`,
    ...order,
    minuInvoiceInfo: { ...withLinesAsText(record), ...(xxdbh !== undefined && { xxdbh }) },
    fpdm: record.fpdm,
    fphm: record.fphm ?? undefined,
  })
}
