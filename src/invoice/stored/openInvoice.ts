import { REFINED_OIL } from '@/invoiceGateway/invoiceTypes'
import { ask, type AskOptions } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { go } from '@/ui/navigation'
import { chooseAction, NOTICE, showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { recordIn } from './invoiceRecord'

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
