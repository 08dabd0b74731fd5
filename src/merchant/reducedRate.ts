import { thisSession } from '@/account/session'
import { getMerchantId, is } from '@/account/user'
import { InvoiceService } from '@/invoice/gateway/InvoiceService'
import { serverDevice } from '@/invoice/gateway/storedDevice'
import { LocalStore } from '@/platform/LocalStore'
import { isDone } from '@/services/backend/RequestSrvData'

const KEPT = 'MERCHANT_QYXZ'

/** Whose rate it is: the merchant and the chosen tax device. */
const owner = () => ({
  merchantid: getMerchantId(),
  jsbh: serverDevice({ data: LocalStore.getObject('merchant_config') })?.jsbh,
})

/** Learns whether the reduced levy rate applies to the merchant's tax device. */
export async function getMerchantQyxz(): Promise<void> {
  const asked = owner()
  if (!asked.jsbh) return
  const same = thisSession()
  const reply = await InvoiceService.qyxz(asked).catch(() => undefined)
  if (reply && same()) LocalStore.setObject(KEPT, { ...(isDone(reply) && reply.data), ...asked })
}

/** Whether a goods rate of 3 % is invoiced at 1 %. What it asks for now serves the next call. */
export function is3to1(): boolean {
  void getMerchantQyxz()
  const { merchantid, jsbh } = owner()
  const kept = LocalStore.getObject(KEPT)
  return is(kept.xsl, '1') && is(kept.merchantid, String(merchantid)) && kept.jsbh === jsbh
}
