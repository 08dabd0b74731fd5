/*
 * Searches a device's invoices for their upload and signature-check status, and lets the user
 * filter the rows or open one invoice. A search runs through the list: `list.refresh` leads to
 * `fetchRows`, which checks the form, asks, and passes a successful reply to `take`. That sets the
 * counts, resets the filter and returns the rows to the list. Filtering works on the loaded rows
 * and sends no request.
 */
import { computed, shallowRef } from 'vue'
import { recordIn } from '@/invoice/stored/invoiceRecord'
import { openInvoiceRecord } from '@/invoice/stored/openInvoice'
import { askTwin, twinFormOf } from '@/invoiceGateway/askTwin'
import { SERVER_ENV } from '@/platform/configuration'
import { ask, isFailure, showFailure, type AskResult } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { wholeList } from '@/ui/lists/pagedList'
import { whileOpen } from '@/ui/navigation'
import { chooseAction, NOTICE } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { showSearchAlert, showSearchFailure } from '../search/alerts'
import { ISSUE_DAYS, SEARCHING, searchForm } from '../search/searchForm'
import { countFacts, NOT_UPLOADED, readUploadStatus, UPLOADED, type UploadCounts, type UploadRow } from './uploadRows'

const scene = 'invoiceUploadAndCheckCtrl'
const SEARCH_LOG = {
  title: '发票上传及验签结果查询获取上传状态和验签状态失败',
  scene,
  level: 5,
  sentAs: 'searchXml',
} as const

/**
 * The first entry has no `scbz`, which lets every row through and leaves `filterName` undefined.
 * The resets go back to index 0, so it has to stay first.
 */
const FILTERS = [{ name: '全部' }, { name: '上传成功', scbz: UPLOADED }, { name: '上传失败', scbz: NOT_UPLOADED }]

export function invoiceUploadAndCheckCtrl() {
  const form = searchForm(ISSUE_DAYS)
  const tab = shallowRef<'rows' | 'counts'>('rows')
  const counts = shallowRef<UploadCounts>()
  const filter = shallowRef(FILTERS[0]!)
  const list = wholeList(fetchRows)
  const newestTap = latest()
  const isOpen = whileOpen()

  /** The list's retry comes here too, and asks for what the form shows by then. */
  async function fetchRows(wanted: () => boolean): Promise<AskResult<UploadRow[]>> {
    // `passes` has already told the user what is wrong, so the result is dropped and not treated
    // as a failure.
    if (!form.passes()) return { outcome: 'dropped' }
    // `cxtj` is both days in one string: 2024-03-01 and 2024-03-31 give 2024030120240331.
    const query = { nsrsbh: form.device.nsrsbh, fplxdm: form.fplxdm, cxtj: form.digits.join('') }
    const isJson = twinFormOf('HQSCBZYQBZ') === 'json'
    const answer = await askTwin('HQSCBZYQBZ', query, {
      wanted,
      loading: SEARCHING,
      log: isJson ? undefined : SEARCH_LOG,
      read: (reply) => readUploadStatus(reply, isJson),
    })
    if (answer.outcome === 'done') return { outcome: 'done', reply: take(answer.reply) }
    // A refusal in the document form wipes the last result: zero counts, no filter, no rows. Other
    // failures only show a notice and leave counts and filter alone.
    if (answer.outcome === 'refused' && !isJson) {
      showSearchFailure(answer)
      counts.value = { uploadSuccess: 0, uploadError: 0, uploadTotal: 0 }
      filter.value = FILTERS[0]!
      list.clear()
    } else if (isFailure(answer)) void showFailure(answer, NOTICE)
    return answer
  }

  /** A search that finds nothing leaves the last result in place. */
  function take(found: ReturnType<typeof readUploadStatus>): UploadRow[] {
    if (!found.rows.length) {
      CommonTools.showPopup('未查询到发票')
      // Handing back the current rows lets the answer count as done without emptying the list;
      // counts and filter still match them.
      return list.rows
    }
    counts.value = found.counts
    filter.value = FILTERS[0]!
    return found.rows
  }

  const uploadAndChecksearch = once(() => list.refresh())

  const selectFilterResult = once(async () => {
    const chosen = await chooseAction(FILTERS.map(({ name }) => name))
    // `chosen` is an index, so 0 is a real choice and must be told apart from undefined. With no
    // rows the filter stays as it was.
    if (chosen !== undefined && list.rows.length) filter.value = FILTERS[chosen]!
  })

  async function searchInvoiceDetail({ fpdm, fphm, scbz }: UploadRow): Promise<void> {
    if (!fpdm || !fphm) return
    const isNewest = newestTap()
    const answer = await ask(StatisticReport.invoiceDetail({ token: SERVER_ENV.get('TOKEN'), fpdm, fphm }), {
      // The answer counts only while this tap is the newest and the screen is open, so a slow
      // reply doesn't open an invoice the user has moved on from.
      wanted: () => isNewest() && isOpen(),
      alert: NOTICE,
      words: { from: 'des', noReason: '未查询到数据' },
      log: { service: 2, title: '发票上传及验签结果查询发票统计失败', scene, refer: { fpdm, fphm } },
      read: recordIn,
    })
    if (answer.outcome !== 'done') return
    // The row's `scbz` is added last and replaces any in the record. A done answer without a
    // record leads to an alert instead.
    if (answer.reply) await openInvoiceRecord({ ...answer.reply, scbz })
    else showSearchAlert('非柯维系统开票')
  }

  return {
    form,
    tab,
    list,
    rows: computed(() => list.rows.filter(({ scbz }) => !filter.value.scbz || scbz === filter.value.scbz)),
    /** The name of the filter in force, unless it shows every row. */
    filterName: computed(() => filter.value.scbz && filter.value.name),
    counts: computed(() => countFacts(counts.value)),
    uploadAndChecksearch,
    selectFilterResult,
    searchInvoiceDetail,
  }
}
