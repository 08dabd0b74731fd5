/*
 * Drives two screens that ask the back end to mend a device's invoices. Each controller pairs a
 * search form with an action wrapped in `once`. The action stops if the form doesn't pass, sends
 * device, type and days through the shared `askPatch`, and turns the outcome into an alert.
 */
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { isFailure } from '@/services/ask'
import type { PendingRequest } from '@/services/backend/reply'
import { getMerchantId, newInvoicePlat } from '@/session/user'
import { once } from '@/ui/waiting'
import { showSearchAlert, showFailureAndLeave, showSearchFailure } from '../search/alerts'
import { searchForm, type SearchForm } from '../search/searchForm'

const searched = (form: SearchForm) => ({ jsbh: form.device.device, fplxdm: form.fplxdm })

/**
 * `NoInfer` leaves it to `operation` alone to fix the type of `repair`, so a wrong field is an
 * error at the call. `name` goes into both the loading text and the log title.
 */
function askPatch<Repair, Reply>(
  operation: (repair: Repair) => PendingRequest<Reply>,
  name: string,
  repair: NoInfer<Repair>,
) {
  return askBackEnd(operation, repair, {
    loading: `${name}中...`,
    log: { title: `${name}失败`, scene: 'invoiceSPBMConfigCtrl', level: 5, refer: { repair }, only: 'lost' },
  })
}

/** Asks the back end to repair the invoices of one day. */
export function invoiceRepairCtrl() {
  const form = searchForm(['修复日期'])
  const repair = once(async () => {
    if (!form.passes()) return
    const answer = await askPatch(InvoiceService.invoiceRepair, '发票修复', {
      ...searched(form),
      xfrq: form.days[0]!.value,
      unionMerchantId: getMerchantId(),
    })
    if (answer.outcome === 'done') {
      const { count } = answer.reply
      // A missing count becomes NaN, which isn't above 0, so it reads as nothing to repair.
      showSearchAlert(Number(count) > 0 ? `修复发票成功，共修复${count}张发票` : '无可修复发票')
    } else if (answer.outcome === 'refused' && newInvoicePlat()) void showFailureAndLeave(answer)
    else if (isFailure(answer)) showSearchFailure(answer)
  })
  return { form, repair }
}

/** Asks it to synchronise those of a range of days. Only merchants in Ningbo are offered this. */
export function invoicePatchCtrl() {
  const form = searchForm(['起始日期', '终止日期'])
  const synchronise = once(async () => {
    if (!form.passes()) return
    // The days keep the order of the labels, start before end, and go out as yyyy-MM-dd.
    const [kprqStart, kprqEnd] = form.days.map(({ value }) => value)
    const answer = await askPatch(InvoiceService.invoiceNBPatch, '发票同步', {
      ...searched(form),
      kprqStart,
      kprqEnd,
      unionMerchantId: getMerchantId(),
    })
    if (answer.outcome === 'done') showSearchAlert('发票同步成功')
    else if (isFailure(answer)) showSearchFailure(answer)
  })
  return { form, synchronise }
}
