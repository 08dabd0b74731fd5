import type { MonitoringData } from './monitoringData'

/** yyyyMM as a number. A missing date gives NaN, for which no comparison holds. */
const monthOf = (date: string | undefined) => Number.parseInt(String(date).slice(0, 6), 10)

/** From one month to the next: within a year, and from December to January. */
const ONE_MONTH = [1, 89]

/** Whether last month waits for its report at this moment, and the deadline's month isn't over. */
export const isZQN = ({ kpjzsj, bszzrq }: MonitoringData, now: string | undefined) =>
  monthOf(now) <= monthOf(kpjzsj) && ONE_MONTH.includes(monthOf(now) - monthOf(bszzrq))

/** A report moves the issuing deadline into a later month. */
export const isDeadlineAhead = (deadline: string | undefined, now: string) => monthOf(deadline) > monthOf(now)
