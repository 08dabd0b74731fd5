/*
 * Queries a device's stock and issuing figures for one invoice type between two days, and offers
 * them as labelled facts. `twinFormOf` decides whether the search goes through `askInJson` or
 * `askByDocument`. Both put the result of `read` into `statistics`, from which `facts` is
 * computed, but they treat refusals and empty replies differently.
 */
import { computed, shallowRef } from 'vue'
import { askTwin, twinFormOf, type TwinFields, type TwinReply } from '@/invoiceGateway/askTwin'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { AliLogSrv } from '@/services/AliLogSrv'
import { isFailure, showFailure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { showSearchAlert, showFailureAndLeave, showSearchFailure } from '../search/alerts'
import { ISSUE_DAYS, SEARCHING, searchForm } from '../search/searchForm'

/**
 * The keys are looked up in the reply, and their order is the order of `facts`.
 */
const COUNTERS = {
  qckcfs: '期初库存份数',
  lgfpfs: '领购发票份数',
  thfpfs: '退回发票份数',
  zsfpfs: '正数发票份数',
  zffpfs: '正废发票份数',
  fsfpfs: '负数发票份数',
  fffpfs: '负废发票份数',
  kffpfs: '空废发票份数',
  qmkcfs: '期末库存份数',
  zsfpljje: '正数发票累计金额',
  zsfpljse: '正数发票累计税额',
  zffpljje: '正废发票累计金额',
  zffpljse: '正废发票累计税额',
  fsfpljje: '负数发票累计金额',
  fsfpljse: '负数发票累计税额',
  fffpljje: '负废发票累计金额',
  fffpljse: '负废发票累计税额',
}

const [title, scene] = ['发票查询统计失败', 'invoiceQueryCountCtrl']
const NO_STATISTICS = '发票查询统计获取失败'

/**
 * Only the first group counts. Without one the result is undefined, although the answer is still
 * done.
 */
const read = ({ tjxx }: TwinReply<'TJXXCX'>): XmlElement | undefined => asList(tjxx?.group)[0]

export function invoiceQueryCountCtrl() {
  const form = searchForm(ISSUE_DAYS)
  const statistics = shallowRef<XmlElement>()

  async function askInJson(fields: TwinFields<'TJXXCX'>): Promise<void> {
    const answer = await askTwin('TJXXCX', fields, { loading: SEARCHING, read })
    // A refusal whose reason contains 不支持 (not supported) also leaves the screen. Other failures
    // only show a notice and keep the earlier figures.
    if (answer.outcome === 'done') statistics.value = answer.reply
    else if (answer.outcome === 'refused' && answer.reason.includes('不支持')) void showFailureAndLeave(answer)
    else if (isFailure(answer)) void showFailure(answer, NOTICE)
  }

  async function askByDocument(fields: TwinFields<'TJXXCX'>): Promise<void> {
    const refer = { TJXXCXXML: requestXml.TJXXCX(fields) }
    const answer = await askTwin('TJXXCX', fields, { loading: SEARCHING, read, log: { title, scene, refer, level: 5 } })
    if (isFailure(answer)) showSearchFailure(answer)
    // A refusal removes the earlier figures; a lost request leaves them in place.
    if (answer.outcome === 'refused') statistics.value = undefined
    if (answer.outcome !== 'done') return
    statistics.value = answer.reply
    // A done answer without a group passes the failure checks above, so it gets its own log entry
    // and alert here.
    if (answer.reply) return
    void AliLogSrv.logger(2, 5, { title, description: NO_STATISTICS, refer: { sceneEntry: scene, ...refer } })
    showSearchAlert(NO_STATISTICS)
  }

  const invoiceQueryCountSearch = once(async () => {
    if (!form.passes()) return
    // Turns 2024-03-01 into 20240301; the form has already made sure that both days are set and in
    // order.
    const [qsrq, zzrq] = form.digits
    const fields = { jsbh: form.device.device, fplxdm: form.fplxdm, qsrq, zzrq }
    await (twinFormOf('TJXXCX') === 'json' ? askInJson(fields) : askByDocument(fields))
  })

  return {
    form,
    facts: computed(
      () =>
        statistics.value &&
        Object.entries(COUNTERS).map(([field, label]) => ({
          label,
          value: textOf(statistics.value![field]),
          missing: '',
        })),
    ),
    invoiceQueryCountSearch,
  }
}
