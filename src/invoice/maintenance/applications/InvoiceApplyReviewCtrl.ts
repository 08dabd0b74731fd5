/*
 * Shows the waiting applications of buyers in pages, from which the merchant issues an invoice or
 * deletes the entry. Searches replace `query`, which the list reads for every page it fetches.
 * Before and after each request `fetchPage` reconciles the list with the reports of invoices
 * already issued, so that an invoiced application isn't offered again. Issuing hands a prepared
 * form to the entry screen.
 */
import { shallowRef } from 'vue'
import { chooseApplicationType } from '@/invoice/device/prompts'
import { openEntry } from '@/invoice/form/openEntry'
import { invoicedSeqs, repeatRefusedReports, settleInvoicedReports } from '@/invoice/stored/invoicedReports'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { fetchConfiguredDevice, hasStoredDevice, UPDATING_DEVICE } from '@/invoiceGateway/configuredDevice'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import type { AskResult } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { thisSession } from '@/session/session'
import { getMerchantId, getUnionStoreId, isEmployee, isOwnPlatform } from '@/session/user'
import { askDateRange, resetDateRange, type DateRange } from '@/ui/dates/dateRange'
import { pagedList, type Page } from '@/ui/lists/pagedList'
import { back, onEnter } from '@/ui/navigation'
import { askConfirm, NOTICE, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { toBuyerApplication, type BuyerApplication } from './application'
import { applicationForm } from './applicationForm'

const PAGE_SIZE = 20
const WAITING = '0'
const NO_DEVICE = '更新开票信息失败，请在开票配置页配置'

interface Query {
  ghdwmc: string
  range?: DateRange
}

/**
 * An employee's requests are limited to their store; for others, and for an employee without a
 * store, the id is empty.
 */
const employeeStore = () => (isEmployee() && getUnionStoreId()) || ''

/**
 * Fetches a page and leaves out what is already invoiced. It calls itself for the same page when
 * repeated reports have shifted the list, and for the next page when nothing is left to show. The
 * session and `wanted` are tested again after the waits on reports, since the account or the
 * search may have changed meanwhile.
 */
async function fetchPage(
  query: Query,
  page: number,
  wanted: () => boolean,
): Promise<AskResult<Page<BuyerApplication>>> {
  const sameSession = thisSession()
  // Reports are settled before the first page alone, so later pages don't wait for it.
  if (page === 1) await settleInvoicedReports()
  if (!sameSession() || !wanted()) return { outcome: 'dropped' }
  const place = { merchantId: getMerchantId(), page, pageSize: PAGE_SIZE, applyStatus: WAITING }
  // A report that is accepted while the list is on its way comes too late for that list.
  const invoicedBefore = invoicedSeqs()
  const answer = await askBackEnd(
    InvoiceService.hasAppliedList,
    { ...place, storeId: employeeStore(), ghdwmc: query.ghdwmc, ...query.range },
    {
      wanted,
      read: ({ data, totalCount }) => ({ rows: asList(data).map(toBuyerApplication), count: Number(totalCount) }),
    },
  )
  if (answer.outcome !== 'done') return answer
  const { rows, count } = answer.reply
  // Joins the numbers known before the request with those known now, so an application found in
  // either is hidden.
  const invoiced = [...invoicedBefore, ...invoicedSeqs()]
  // An application leaves the list with its report, and the next page's move up.
  const hasMoved = await repeatRefusedReports(rows.map(({ seq }) => seq))
  if (!sameSession() || !wanted()) return { outcome: 'dropped' }
  if (hasMoved) return fetchPage(query, page, wanted)
  // `invoiced` is searched for text, and `includes` doesn't convert, so a numeric `seq` needs
  // `String` to match.
  const shown = rows.filter(({ seq }) => !invoiced.includes(String(seq)))
  // With 45 applications, a first page whose 20 rows are all hidden leads on to page 2, as 20 <
  // 45. On page 3 the test 60 < 45 fails, and an empty page ends the search. The reply names the
  // page it ended on, which may be later than the one asked for.
  const isPassedOver = rows.length > 0 && !shown.length && page * PAGE_SIZE < count
  return isPassedOver ? fetchPage(query, page + 1, wanted) : { outcome: 'done', reply: { rows: shown, count, page } }
}

const fetchDevice = () =>
  fetchConfiguredDevice({
    storeId: isOwnPlatform() ? employeeStore() : '',
    loading: UPDATING_DEVICE,
    alert: NOTICE,
    words: { refused: NO_DEVICE, lost: NO_DEVICE },
  })

export function InvoiceApplyReviewCtrl() {
  const searchText = shallowRef('')
  const query = shallowRef<Query>({ ghdwmc: '' })
  const list = pagedList((page, wanted) => fetchPage(query.value, page, wanted), {
    size: PAGE_SIZE,
    key: ({ seq }) => seq,
  })

  // Takes over the typed name only when a search starts, so typing alone doesn't alter the pages
  // still to be fetched. Without an argument the chosen dates stay, which is why clearing the text
  // keeps them.
  function search(range = query.value.range): Promise<void> {
    query.value = { ghdwmc: searchText.value.trim(), range }
    return list.refresh()
  }

  onEnter(() => {
    searchText.value = ''
    query.value = { ghdwmc: '' }
    // The device is fetched alongside the list, which doesn't wait for it.
    if (!hasStoredDevice()) void fetchDevice()
    return list.load()
  })

  const issue = once(async (application: BuyerApplication) => {
    // The type is empty when the merchant can't issue the requested one, and is then asked for. No
    // choice ends the attempt.
    const fplxdm = application.fplxdm || (await chooseApplicationType())
    if (!fplxdm) return
    const copyInvoiceInfo = applicationForm(application, fplxdm)
    // A total of "113.00" is passed on as it is; "0" or a missing total becomes undefined.
    const kpje = Number(application.totalJe) > 0 ? application.totalJe : undefined
    await openEntry({ fplxdm, kpje, copyInvoiceInfo, tspz: copyInvoiceInfo.tspz }, 'invoiceIssued')
  })

  const remove = once(
    async (application: BuyerApplication) => {
      if (!(await askConfirm('确认删除该条信息', { personal: true }))) return
      const answer = await askBackEnd(
        InvoiceService.deleteApplyInvoice,
        { selectedRows: [application.seq] },
        { alert: true, words: { refused: '删除失败', lost: '删除失败-网络异常' } },
      )
      // The row goes only after a confirmed deletion. After a refusal or a lost reply it stays in
      // the list.
      if (answer.outcome !== 'done') return
      await showAlert('删除成功')
      list.remove(application)
    },
    ({ seq }) => `delete application ${seq}`,
  )

  return {
    list,
    query,
    searchText,
    // The wrapper keeps a handler's argument, such as a click event, from being taken for `range`.
    search: () => search(),
    clearSearch() {
      searchText.value = ''
      return search()
    },
    chooseRange: () => askDateRange(search),
    issue,
    remove,
    // The chosen dates live outside this controller, so they are reset here or they would outlast
    // the screen.
    leave() {
      resetDateRange()
      void back()
    },
  }
}
