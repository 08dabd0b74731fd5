import { askDevice, type DeviceOptions } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { ApplyStatusRecord, StatusReply } from '@/invoiceGateway/documents/stockReplies'
import { asList } from '@/services/backend/asList'
import type { RequestFields } from '@/services/backend/reply'

/** The values of `clzt`. */
export const PROCESSING = { underWay: '0', granted: '1', failed: '2' } as const

export const STATUS_NAMES = new Map<string, string>([
  [PROCESSING.underWay, '申领中'],
  [PROCESSING.granted, '申领成功'],
  [PROCESSING.failed, '申领失败'],
])

interface Found {
  rows: ApplyStatusRecord[]
  /** False only when the answer says that there is no application, whatever rows can be read. */
  hasAny: boolean
}

function read({ slxx }: StatusReply): Found {
  const hasAny = slxx !== undefined && slxx._count !== '0'
  return { hasAny, rows: hasAny ? asList<ApplyStatusRecord>(slxx.group) : [] }
}

/** Asks the tax office for the applications of one status. The days are yyyyMMdd. */
export const askApplications = (
  query: RequestFields<'jsbh fplxdm slqssj sljzsj slxh clzt'>,
  options: Omit<DeviceOptions<Found, StatusReply>, 'read'>,
) => askDevice(requestXml.olineApplyZTCX(query), { ...options, read })
