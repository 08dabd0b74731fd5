import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { getMerchantId } from '@/session/user'

/** The result of the last device check. A flag that is absent wasn't tested. */
export interface CheckInfo {
  isOnline?: boolean
  canInvoice?: boolean
  hasGoods?: boolean
  hasMoreInvoice?: boolean
  /** The blank invoices left of a type, such as `026fp`; "" while the count is unknown. */
  [count: `${string}fp`]: string | undefined
  buttonName?: string
}

export const storedCheckInfo = (): CheckInfo => LocalStore.getObject<CheckInfo>('localCheckInfo')
export const storeCheckInfo = (info: CheckInfo) => void LocalStore.setObject('localCheckInfo', info)
export const hasCheckInfo = () => Object.keys(storedCheckInfo()).length > 0

/** A device that refuses for any other reason did answer, so it is online. */
export const meansOffline = (reason: string) => /^(00F101:税控盘不存在|该设备不在线)/.test(reason)

/** Whether the back end lets the merchant issue invoices; nothing when the response is lost. */
export async function askCanInvoice({ withoutStatus }: { withoutStatus?: boolean } = {}): Promise<boolean | undefined> {
  const answer = await ask(
    AccountCenter.getDeviceInfo({ unionMerchantId: getMerchantId(), device_id: LocalStore.get('uuid') }),
  )
  if (!('reply' in answer)) return undefined
  const status = String(answer.reply.invoice_status ?? '')
  return status ? status === '2' : withoutStatus
}
