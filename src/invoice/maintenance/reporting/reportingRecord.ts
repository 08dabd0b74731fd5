import { LocalStore } from '@/platform/LocalStore'
import type { Fields } from '@/services/backend/reply'
import { is, type Code } from '@/session/user'
import type { MonitoringData } from './monitoringData'
import { isDeadlineAhead } from './period'

/** What the last check found of one invoice type. */
export interface ReportEntry {
  jsbh?: string
  /** 1 reported, 0 not. */
  isCB: Code
  /** The moment of the check. */
  cbrq: string
  fplxdm: string
  bsqsrq?: string
  bszzrq?: string
  kpjzrq?: string
  reportrq: string
}

/** Whom `CBRecord` and `appStartTime` belong to. All three outlive a logout. */
export interface RecordOwner {
  merchantId: string
  jsbh: string
}

const OWNER = 'CBRecordOwner'

const storedOwner = () => LocalStore.getObject<RecordOwner & { unsent: Fields }>(OWNER)

export const isOwner = ({ merchantId, jsbh }: RecordOwner) =>
  storedOwner().merchantId === merchantId && storedOwner().jsbh === jsbh

/** Drops what was stored for another merchant or device. Records of older versions have no owner and are kept. */
export function takeOwnership(owner: RecordOwner): void {
  if (isOwner(owner)) return
  if (storedOwner().jsbh) LocalStore.remove('CBRecord', 'appStartTime')
  LocalStore.setObject(OWNER, owner)
}

/** The report that the back end hasn't accepted yet. */
export const unsentReport = () => storedOwner().unsent
export const keepUnsent = (unsent: Fields | undefined) => void LocalStore.setObject(OWNER, { ...storedOwner(), unsent })

/** Stores the day of a run, yyyyMMdd. False when that day has had its run. */
export function claimDay(day: number): boolean {
  if (Number(LocalStore.getObject('appStartTime').month) === day) return false
  LocalStore.setObject('appStartTime', { month: day })
  return true
}

/** Lets the next resume run again. */
export const releaseDay = () => LocalStore.remove('appStartTime')

export const storedEntries = () => LocalStore.getObject<Record<string, ReportEntry>>('CBRecord')

/** An entry expires when its deadline's month begins, because the next report is due then. */
export const isReported = (entry: ReportEntry | undefined, now: string) =>
  is(entry?.isCB, '1') && isDeadlineAhead(entry?.kpjzrq, now)

export function isCBSuccess({ jqbh: jsbh, fplxdm, bsqsrq, bszzrq, kpjzsj }: MonitoringData, now: string): void {
  const entry: ReportEntry = isDeadlineAhead(kpjzsj, now)
    ? { jsbh, isCB: 1, cbrq: now, fplxdm, bsqsrq, bszzrq, kpjzrq: kpjzsj, reportrq: now }
    : { jsbh, isCB: 0, cbrq: now, fplxdm, reportrq: '' }
  LocalStore.setObject('CBRecord', { ...storedEntries(), [fplxdm]: entry })
}
