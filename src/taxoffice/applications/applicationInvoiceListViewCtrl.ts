/*
 * Runs the query from the application form and holds its rows for the list. Entering asks for any
 * serial number, searching for the one typed in; both go through `applyQuery`, which sends one
 * request per status in turn and appends each answer. A newer query or a closed screen makes the
 * running one unwanted.
 */
import { computed, shallowRef } from 'vue'
import type { ApplyStatusRecord } from '@/invoiceGateway/documents/stockReplies'
import { isUnanswered } from '@/services/ask'
import { formDate } from '@/ui/dates'
import type { LoadState } from '@/ui/loadState'
import { go, onEnter, whileOpen } from '@/ui/navigation'
import { holdLoading } from '@/ui/overlay'
import { NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'
import { askApplications, PROCESSING } from '../applicationStatus'
import { errorLog } from '../shared'
import { ALL_STATUSES, type ApplyManage } from './applyManage'

interface Params {
  applyManage?: ApplyManage
  startDate_applyForData?: string
  endDate_applyForData?: string
}

/** As `slxh`: whatever serial number. */
const ANY_SERIAL = '0'

const log = errorLog('申领发票管理发票申领状态查询失败', 'applicationInvoiceListViewCtrl', {
  sentAs: 'olineApplyZTCXXml',
})

/**
 * Keeps the first row of each serial: 5, 7, 5 leaves the first two. A search for one serial is
 * repeated per status, so answers can overlap.
 */
const eachSerialOnce = (rows: ApplyStatusRecord[]) =>
  rows.filter(({ slxh }, at) => rows.findIndex((other) => textOf(other.slxh) === textOf(slxh)) === at)

export function applicationInvoiceListViewCtrl({ applyManage, startDate_applyForData, endDate_applyForData }: Params) {
  const [isOpen, newest] = [whileOpen(), latest()]
  const lists = shallowRef<ApplyStatusRecord[]>([])
  const state = shallowRef<LoadState>(applyManage ? 'idle' : 'done')
  const serial = shallowRef('')
  let retry = () => Promise.resolve()

  async function applyQuery(slxh: string, shown = (rows: ApplyStatusRecord[]) => rows): Promise<void> {
    if (!applyManage) return
    const { kpsb: jsbh, fplx: fplxdm, slzt } = applyManage
    const query = { jsbh, fplxdm, slqssj: startDate_applyForData, sljzsj: endDate_applyForData, slxh }
    const statuses = slzt === ALL_STATUSES ? Object.values(PROCESSING) : [slzt]
    // Taken before the first await, so that a later query can outdate this one.
    const isNewest = newest()
    const wanted = () => isNewest() && isOpen()
    lists.value = []
    state.value = 'loading'
    // Repeats the last query as sent, even if the serial field has been edited since.
    retry = () => applyQuery(slxh, shown)
    let result: LoadState = 'done'

    const release = holdLoading('查询中...')
    for (const clzt of statuses) {
      const answer = await askApplications({ ...query, clzt }, { wanted, alert: NOTICE, log })
      if (answer.outcome === 'dropped') return release()
      // Sticks until the end: if the second of three statuses is lost and the third arrives, its
      // rows are shown but the state is still 'failed'.
      if (answer.outcome === 'lost') result = 'failed'
      if (answer.outcome === 'done') lists.value = shown([...lists.value, ...answer.reply.rows])
      // The overlay would cover the alert.
      else release()
      // After a failed relay the back end is still there to be asked.
      if (isUnanswered(answer)) break
    }
    release()
    state.value = result
  }

  onEnter(() => applyQuery(ANY_SERIAL))

  return {
    serial,
    rows: computed(() =>
      lists.value.map((item) => ({
        item,
        slsjStr: formDate(textOf(item.slsj) || undefined),
        slxh: textOf(item.slxh),
        slsl: textOf(item.slsl),
        clxx: textOf(item.clxx),
      })),
    ),
    state,
    isEmpty: computed(() => state.value === 'done' && !lists.value.length),
    // Wrapped because `applyQuery` replaces `retry`; handing out the variable itself would fix the
    // initial function that does nothing.
    retry: () => retry(),
    searchTrans: () => applyQuery(serial.value.trim() || ANY_SERIAL, eachSerialOnce),
    applyInvoiceDetails: (item: ApplyStatusRecord) => go('applicationInvoiceDetail', { item }),
  }
}
