/*
 * Keeps track of which invoice types a device has reported, and passes the finished result to the
 * back end. `queryCB` resends a report left from an earlier run, lets `KSJCX` query the types that
 * are still open, and has `reportOf` build a new report from the stored entries. The steps work
 * together through local storage, not through return values, so their order matters.
 */
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { SERVER_ENV } from '@/platform/configuration'
import { ask, isUnanswered } from '@/services/ask'
import type { Fields } from '@/services/backend/reply'
import { CommonTools } from '@/services/CommonTools'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { thisSession } from '@/session/session'
import { getMerchantId } from '@/session/user'
import { deviceNumber, type ReportingDevice } from './deviceNumber'
import { askMonitoringData } from './monitoringData'
import {
  claimDay,
  isCBSuccess,
  isOwner,
  isReported,
  keepUnsent,
  releaseDay,
  storedEntries,
  takeOwnership,
  unsentReport,
} from './reportingRecord'

const LAST_REPORTING_DAY = 15
const scene = 'autoQueryCBResult'
const now = CommonTools.getNowFormatDate1

const unreported = (types: string[]) => types.filter((fplxdm) => !isReported(storedEntries()[fplxdm], now()))

/** Once a day while reports are due, asks the device which types are reported, and tells the back end once all are. */
async function queryCB(): Promise<void> {
  const device = storedDevice()
  const [jsbh, types] = [deviceNumber(device), device.fplxes]
  const today = Number(now().slice(0, 8))
  // 20240316 % 100 gives 16, which is past the limit, so that run ends here; 20240315 still
  // passes.
  if (!jsbh || !types?.length || today % 100 > LAST_REPORTING_DAY) return

  const owner = { merchantId: String(getMerchantId()), jsbh }
  // This has to come before `claimDay`: replacing another stored owner drops that owner's day,
  // which could otherwise block this run, and the unsent report with it.
  takeOwnership(owner)
  if (!claimDay(today)) return
  const sameSession = thisSession()
  const wanted = () => sameSession() && isOwner(owner)

  const unsent = unsentReport()
  if (unsent) await reportInvoice(unsent, wanted)
  const pending = unreported(types)
  if (!pending.length || !wanted()) return
  // The entries are read again because a successful query can also store a type as not reported.
  // One such type is enough to hold the report back.
  if ((await KSJCX(device, pending, wanted)) && !unreported(types).length)
    await reportInvoice(reportOf(device, types), wanted)
}

/** Asks for one type after the other and stores each answer. False when a failure ended it. */
async function KSJCX(device: ReportingDevice, types: string[], wanted: () => boolean): Promise<boolean> {
  for (const fplxdm of types) {
    const entry = { title: '发票抄报查询获取监控数据失败', scene, level: 5 as const }
    const refer = { jsbh: deviceNumber(device), fplxdm }
    const answer = await askMonitoringData(device, fplxdm, {
      form: 'document',
      wanted,
      words: { lost: '网络请求异常' },
      log: (failure) => (isUnanswered(failure) ? undefined : { ...entry, refer }),
    })
    // Giving the day back allows another run today. After other failures it stays claimed. Entries
    // stored earlier in the loop remain either way.
    if (isUnanswered(answer)) releaseDay()
    if (answer.outcome !== 'done') return false
    isCBSuccess(answer.reply, now())
  }
  return true
}

function reportOf(device: ReportingDevice, types: string[]): Fields {
  const entries = storedEntries()
  // Gives one object keyed by type, such as { A: '20240101', B: '' }, with an empty string where
  // an entry lacks the date.
  const byType = (name: 'bsqsrq' | 'bszzrq' | 'kpjzrq') =>
    Object.assign({}, ...types.map((fplxdm) => ({ [fplxdm]: entries[fplxdm]?.[name] ?? '' })))
  return {
    jsbh: deviceNumber(device),
    fplxdm: types,
    sblx: device.sblx ?? '',
    czlx: '',
    bspkl: '',
    bsqsrq: byType('bsqsrq'),
    bszzrq: byType('bszzrq'),
    kpjzrq: byType('kpjzrq'),
    unionMerchantId: getMerchantId(),
  }
}

/** The report is stored before it is sent, so that the next run retries it whatever happens. */
async function reportInvoice(report: Fields, wanted: () => boolean): Promise<void> {
  keepUnsent(report)
  const answer = await ask(StatisticReport.invoiceReport({ token: SERVER_ENV.get('TOKEN'), ...report }), {
    wanted,
    log: { service: 2, title: '上传抄报数据失败', scene, refer: { jsbh: report.jsbh } },
  })
  if (answer.outcome === 'done') keepUnsent(undefined)
}

export const autoQueryCBResult = { queryCB }
