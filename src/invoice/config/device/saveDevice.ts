import { partnerStoreId } from '@/invoiceGateway/configuredDevice'
import { askDeviceDetail, heldDeviceDetail, type DeviceDetail } from '@/invoiceGateway/deviceDetail'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { SERVER_COPY, serverDevice, storeDevice, type ServerDevice } from '@/invoiceGateway/storedDevice'
import { getMerchantQyxz } from '@/merchant/reducedRate'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import type { ServerReply } from '@/services/backend/reply'
import { MerchantService, type SettingsReply } from '@/services/MerchantService'
import { isPartnerPlatform, isRiziUser, platformMerchantId } from '@/session/user'
import { NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { showSuccess } from '../showSuccess'
import { configLog } from './deviceList'

/** How long a customer may ask for an invoice, in days, and the memo that goes with it. */
export interface SelfServiceSettings {
  auto_invoice_time: string
  auto_invoice_memo: string
}

const referTo = ({ jsbh, devicetype, nsrsbh, nsrmc }: ServerDevice) => ({ jsbh, devicetype, nsrsbh, nsrmc })

export const deviceDetailLog = (jsbh: string) => configLog('开票配置岫联平台设备详情查询失败', { refer: { jsbh } })

/** Saves the choice on the server, then on the phone. Only our own platform has the self-service settings. */
export async function saveDevice(device: ServerDevice, settings: Partial<SelfServiceSettings>): Promise<void> {
  const merchantId = platformMerchantId()!
  const value = JSON.stringify(device)
  const request = isPartnerPlatform()
    ? MerchantService.saveConfig(merchantId, SERVER_COPY, value, partnerStoreId())
    : MerchantService.saveConfigNew(merchantId, { [SERVER_COPY]: value, ...settings })
  const answer = await ask(request, {
    loading: '保存中...',
    alert: NOTICE,
    words: { from: ['msg', 'errmsg'] },
    log: configLog('开票配置保存失败', { refer: referTo(device) }),
  })
  if (answer.outcome !== 'done') return
  void bindDisk(device)
  if (await showSuccess('配置已保存')) storeSaved(answer.reply)
}

/** Stores the device that the server's answer names. */
export function storeSaved(reply: ServerReply<SettingsReply>): void {
  const saved = serverDevice(reply)
  if (!saved) return
  storeDevice({ ...saved, nsrmc: undefined })
  // The reduced rate is asked for the device that stands in this record.
  const config = { ...LocalStore.getObject('merchant_config'), [SERVER_COPY]: reply.data![SERVER_COPY] }
  LocalStore.setObject('merchant_config', config)
  void getMerchantQyxz()
}

/** Several disks may share a device number, and the detail of another one must not be bound. */
async function detailOf({ jsbh, sblx, sksbbh }: ServerDevice): Promise<DeviceDetail | undefined> {
  const isChosen = (detail: DeviceDetail) => !textOf(sksbbh) || textOf(detail.sksbbh) === textOf(sksbbh)
  const held = heldDeviceDetail(jsbh)
  if (held && isChosen(held)) return held
  if (isRiziUser()) return undefined
  const answer = await askDeviceDetail(jsbh, sblx, { log: deviceDetailLog(jsbh) })
  return answer.outcome === 'done' && isChosen(answer.reply) ? answer.reply : undefined
}

/** Binds the device's tax-control disk to the merchant. A failure is only logged. */
async function bindDisk(device: ServerDevice): Promise<void> {
  const owner = { unionMerchantId: platformMerchantId(), storeid: partnerStoreId() }
  const detail = await detailOf(device)
  if (!detail?.sksbbh) return
  await ask(InvoiceService.SKPBind({ ...detail, ...owner }), {
    log: configLog('开票配置保存税控盘绑定失败', { refer: referTo(device), only: 'lost' }),
  })
}
