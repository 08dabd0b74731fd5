import { askDevice } from '@/invoice/gateway/askDevice'
import { requestXml } from '@/invoice/gateway/documents/requestXml'
import { storedDevice } from '@/invoice/gateway/storedDevice'
import { askCanInvoice, meansOffline, storeCheckInfo } from '@/invoice/maintenance/deviceCheck/checkInfo'
import { thisSession } from '@/session/session'

/** Learns, without a word to the user, whether the tax device answers and whether the merchant may invoice. */
async function checkFunction(): Promise<void> {
  const stored = storedDevice()
  if (!Object.keys(stored).length) return
  const same = thisSession()
  const answer = await askDevice(requestXml.SKPXXCX({ jsbh: stored.device, fplxdm: '' }), {
    orgid: '',
    log: { title: '税控盘信息查询', scene: 'autoCheckFunction', level: 5, sentAs: 'searchXml' },
  })
  if (answer.outcome === 'dropped') return
  const isOnline = answer.outcome === 'done' || (answer.outcome === 'refused' && !meansOffline(answer.reason))
  const canInvoice = (await askCanInvoice()) ?? false
  if (same()) storeCheckInfo({ isOnline, canInvoice })
}

export const autoCheckFunction = { checkFunction }
