import { askCanInvoice, meansOffline, storeCheckInfo } from '@/invoice/device/checkInfo'
import { askDevice } from '@/invoiceGateway/askDevice'
import { hasStoredDevice } from '@/invoiceGateway/configuredDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { isStoredDevice, storedDevice } from '@/invoiceGateway/storedDevice'
import { isUnanswered } from '@/services/ask'
import { thisSession } from '@/session/session'

/**
 * Checks in the background whether the tax device responds and whether the merchant may invoice. Without a network it
 * stores nothing, so that the next resume checks again.
 */
async function checkFunction(): Promise<void> {
  if (!hasStoredDevice()) return
  const [same, device] = [thisSession(), storedDevice()]
  const answer = await askDevice(requestXml.SKPXXCX({ jsbh: device.device, fplxdm: '' }), {
    orgid: '',
    log: { title: '税控盘信息查询', scene: 'autoCheckFunction', level: 5, sentAs: 'searchXml' },
  })
  if (answer.outcome === 'dropped' || isUnanswered(answer)) return
  const isOnline = answer.outcome === 'done' || (answer.outcome === 'refused' && !meansOffline(answer.reason))
  const canInvoice = await askCanInvoice({ withoutStatus: false })
  if (canInvoice !== undefined && same() && isStoredDevice(device)) storeCheckInfo({ isOnline, canInvoice })
}

export const autoCheckFunction = { checkFunction }
