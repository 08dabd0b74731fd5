/*
 * Voids an invoice after the user confirms, and makes sure of the result when the answer is
 * unclear. `sendVoid` picks the service by platform, and `obsoleteInvoice` acts on the outcome: a
 * clear success calls `onVoided`, while an unclear one reloads the invoice through `refresh` and
 * judges by its status.
 */
import { issuerNames } from '@/invoice/config/issuerNames'
import { hasStatus, MAYBE_VOIDED, STATUS } from '@/invoice/stored/invoiceRecord'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { ask, showFailure } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { isVaziPlat } from '@/session/user'
import { toDecimal2 } from '@/ui/amounts'
import { askConfirm, showAlert, showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { detailLog } from './scene'

function sendVoid({ zflx, fphm, zfr, jsbh, fplxdm, fpdm, je, se }: InvoiceRecord) {
  // The request takes the amount without tax: a `je` of 113 and an `se` of 13 give 100. A missing
  // `se` counts as 0.
  const hjje = toDecimal2(Number(je) - Number(se ?? 0))
  // When the record names no `zfr`, the configured `kpr` stands in.
  const request = { zflx, fphm, zfr: zfr || issuerNames().kpr, jsbh, fplxdm, fpdm, hjje }
  const options = { loading: '作废中...', words: { lost: '网络请求失败', noReason: '网络请求失败' } }
  const log = (description?: string) => detailLog('作废发票失败', { fphm, fpdm }, description)
  if (isVaziPlat()) return askBackEnd(InvoiceService.fpzf, request, { ...options, log: { ...log(), only: 'refused' } })
  return ask(AccountCenter.obsoleteInvoiceDiscard(request), {
    ...options,
    done: isZero,
    log: (failure) => log(failure.outcome === 'refused' ? failure.reason : ''),
  })
}

interface Screen {
  onVoided: () => void
  /** Loads the invoice again and shows it. Gives nothing when that fails. */
  refresh: () => Promise<InvoiceRecord | undefined>
}

export const obsoleteInvoice = once(
  async (record: InvoiceRecord, { onVoided, refresh }: Screen) => {
    if (!(await askConfirm('请仔细核对信息后再作废', { personal: true }))) return
    const answer = await sendVoid(record)
    if (answer.outcome === 'dropped') return
    // A refusal is a definite answer, so the invoice isn't loaded again.
    if (answer.outcome === 'refused') return showFailure(answer)
    if (answer.outcome === 'done') onVoided()
    else {
      // The device may have voided the invoice although its answer didn't arrive.
      const reloaded = await refresh()
      // With neither an answer nor a reloaded record the state stays unknown, so the message adds
      // that the invoice may be void.
      if (!reloaded) return void showAlert(`${answer.text}，${MAYBE_VOIDED}`)
      if (!hasStatus(reloaded, STATUS.voided)) return showFailure(answer)
    }
    // Reached after a clear success and also when the reloaded invoice turns out to be void.
    void showNotice('发票已作废')
  },
  ({ fpqqlsh }) => `void ${fpqqlsh}`,
)
