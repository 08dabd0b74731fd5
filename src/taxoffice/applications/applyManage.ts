/** As `slzt`: every processing status, one query after the other. */
export const ALL_STATUSES = '3'

/** The form of the status query: device, invoice type, processing status, and two days as yyyyMMdd. */
export type ApplyManage = Record<'kpsb' | 'fplx' | 'slzt' | 'starttime' | 'endtime', string>
