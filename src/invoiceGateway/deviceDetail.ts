import type { AskResult } from '@/services/ask'
import type { ServerReply } from '@/services/backend/reply'
import { onNewSession } from '@/session/session'
import type { Code } from '@/session/user'
import { askGateway, type GatewayOptions } from './askBackEnd'
import { InvoiceService } from './InvoiceService'

/** A tax device's detail and that of its disk. `SKPBind` sends it back. */
export interface DeviceDetail {
  /** Type codes, run together. */
  fplxdm?: string
  nsrsbh?: string
  nsrmc?: string
  sksbbh?: string
  [field: string]: unknown
}

let held: { jsbh: string; detail: DeviceDetail } | undefined
onNewSession(() => (held = undefined))

/** The cached detail of this session, if it is this device's. */
export const heldDeviceDetail = (jsbh: string) => (held?.jsbh === jsbh ? held.detail : undefined)

/** Fetches a device's detail, and caches it when it lists invoice types. */
export async function askDeviceDetail(
  jsbh: string,
  sblx?: Code,
  options: GatewayOptions<ServerReply, DeviceDetail> = {},
): Promise<AskResult<DeviceDetail>> {
  const read = ({ data }: ServerReply<{ data: DeviceDetail }>): DeviceDetail => data ?? {}
  const answer = await askGateway(InvoiceService.queryDeviceInfo(jsbh, sblx), jsbh, { ...options, read })
  if (answer.outcome === 'done' && answer.reply.fplxdm) held = { jsbh, detail: answer.reply }
  return answer
}
