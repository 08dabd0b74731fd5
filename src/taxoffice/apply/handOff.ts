import type { Agent, ApprovedKind } from '@/invoiceGateway/documents/stockReplies'

/** What the check found out, for the application form. */
export interface HandOff {
  jbrxx?: Agent | Agent[]
  nsrsbh?: unknown
  pzhdxx?: { group?: ApprovedKind | ApprovedKind[] }
  jsbh: string
  fplx: string
}
