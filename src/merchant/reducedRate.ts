import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { serverDevice, storedDevice } from '@/invoiceGateway/storedDevice'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { ownRecord } from '@/session/ownRecord'
import { getMerchantId, is, type Code } from '@/session/user'

/** `xsl` 1: the reduced levy rate applies to this merchant's device. */
interface ReducedRate {
  xsl: Code
  merchantid: Code
  jsbh: string
}

const stored = ownRecord<ReducedRate>('MERCHANT_QYXZ', ({ merchantid }) => is(merchantid, String(getMerchantId())))

/** The device that a search found after the login stands only on the phone. */
const configuredDevice = () =>
  serverDevice({ data: LocalStore.getObject('merchant_config') })?.jsbh || storedDevice().device

/** Learns whether the reduced levy rate applies to the merchant's tax device. */
export async function getMerchantQyxz(): Promise<void> {
  const asked = { merchantid: getMerchantId(), jsbh: configuredDevice() }
  if (!asked.jsbh) return
  const answer = await ask(InvoiceService.qyxz(asked), { wanted: () => isFor(asked.jsbh) })
  if (answer.outcome === 'done') stored.set({ ...answer.reply.data, ...asked })
  if (answer.outcome === 'refused') stored.set(asked)
}

/** A pushed configuration may name no device: the answer for the last one then stands. */
const isFor = (jsbh: string | undefined) => !configuredDevice() || configuredDevice() === jsbh

/** Whether an answer is stored for this merchant and device. */
export const knowsReducedRate = () => !!stored.get().jsbh && isFor(stored.get().jsbh)

/** Whether a goods rate of 3 % is invoiced at 1 %. It also sends a request, whose answer serves the next call. */
export function is3to1(): boolean {
  void getMerchantQyxz()
  return knowsReducedRate() && is(stored.get().xsl, '1')
}
