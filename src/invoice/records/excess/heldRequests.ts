/*
 * Sends the requests of the approval screen: reloading, deciding on and voiding an invoice. Each
 * hands the newer record to the caller's `show`, so no invoice is kept here. `goInvoiceDetail`
 * brings back the stored state: a decision ends with it unless its answer was dropped, while
 * voiding needs it only if its own answer doesn't settle the matter. Locks carry the serial
 * number, so approving and rejecting one invoice share a lock, and other invoices aren't affected.
 */
import { asVoided, hasStatus, lacksStatus, MAYBE_VOIDED, recordIn, STATUS } from '@/invoice/stored/invoiceRecord'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { returnCode } from '@/invoiceGateway/returnCode'
import { deleteMessages } from '@/push/deleteMessages'
import { ask, isFailure, showFailure, type FailureLog } from '@/services/ask'
import type { Fields } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { StatisticReport } from '@/services/operations/StatisticReport'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { getMerchantId } from '@/session/user'
import { doRefreshMsg } from '@/state/messageCenter'
import { withLoading } from '@/ui/overlay'
import { NOTICE, showAlert, showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'

/** Gets the invoice as it is now. */
type Show = (record: InvoiceRecord) => void

const logOf = (title: string, description: string, refer: Fields): FailureLog => ({
  service: 2,
  scene: 'uploadAndCheckDetailCtrl',
  title,
  description,
  refer,
})

/** Loads the invoice again. Resolves with nothing when no answer holds it. */
export async function goInvoiceDetail({ fpqqlsh, fpdm, fphm }: InvoiceRecord, show: Show, { alerts = false } = {}) {
  const text = '网络请求失败'
  const answer = await ask(AccountCenter.invoiceExcessDetail({ fpqqlsh }), {
    loading: true,
    alert: alerts && NOTICE,
    words: { refused: text, lost: text },
    log: logOf('发票上传及验签结果查询发票统计失败', text, { fpdm, fphm }),
    read: recordIn,
  })
  const record = answer.outcome === 'done' ? answer.reply : undefined
  // Without a status the allowed actions can't be told, so such a record counts as no answer and
  // the shown one stays.
  if (!record || lacksStatus(record)) return undefined
  show(record)
  return record
}

/** Approves (201) or rejects (202) a held invoice. Whatever the answer, the invoice is then shown as it is. */
export const invoiceOperate = once(
  (record: InvoiceRecord, code: 201 | 202, show: Show) =>
    withLoading('', async () => {
      const answer = await ask(InvoiceService.invoiceOperate(record.fpqqlsh, code))
      if (answer.outcome === 'dropped') return
      // Not awaited, so the reload doesn't wait for the messages to be deleted. The message centre
      // is refreshed only once that deletion has succeeded.
      if (answer.outcome === 'done')
        void deleteMessages({ keys: record.fpqqlsh }).then(({ outcome }) => outcome === 'done' && doRefreshMsg())
      // After a failed decision the reload stays silent, because that failure is shown right after
      // it. With alerts on, the user would get two messages if both failed.
      await goInvoiceDetail(record, show, { alerts: answer.outcome === 'done' })
      if (isFailure(answer)) void showFailure(answer, NOTICE)
    }),
  ({ fpqqlsh }) => `decide ${fpqqlsh}`,
)

const VOID_FAILED = '网络请求有误'

/** Voids a paper invoice without asking first. */
export const invalidInvoice = once(
  async (record: InvoiceRecord, show: Show) => {
    const { fpqqlsh, jsbh, fplxdm, fpdm, fphm } = record
    const zfr = getMerchantId()
    const answer = await ask(StatisticReport.invoiceInvalid({ zflx: '1', fpqqlsh, zfr, jsbh, fplxdm, fpdm, fphm }), {
      loading: '发票作废中',
      words: {
        lost: VOID_FAILED,
        noReason: VOID_FAILED,
        // A refusal can carry the word 'undefined' as its text, which would tell the user nothing.
        refused: (text) => (text === 'undefined' ? VOID_FAILED : text),
      },
      log: ({ text }) => logOf('发票作废失败', text, { fpqqlsh }),
    })
    if (answer.outcome === 'dropped') return
    if (answer.outcome === 'refused') return showFailure(answer, NOTICE)
    // The reply only has to contain a record. What is shown is the record at hand, changed by
    // `asVoided`.
    if (answer.outcome === 'done' && recordIn(answer.reply)) show(asVoided(record))
    else {
      // The device may have voided the invoice although its answer didn't arrive, or holds no record.
      const reloaded = await goInvoiceDetail(record, show)
      // A reload that finds the invoice voided counts as success and goes on to the final message,
      // even though the first answer was lost.
      if (!reloaded || !hasStatus(reloaded, STATUS.voided)) {
        if (answer.outcome === 'done') return void showAlert('未查询到数据', { ok: '返回' })
        // If the reload arrived, the invoice is known not to be voided and the failure's own text
        // is enough. If it didn't, the state is unknown, and the hint is added.
        return void showNotice(reloaded ? answer.text : `${answer.text}，${MAYBE_VOIDED}`)
      }
    }
    void showAlert(returnCode.getMsg('060012'), { ok: '返回' })
  },
  ({ fpqqlsh }) => `void ${fpqqlsh}`,
)
