import { thisSession } from '@/account/session'
import type { Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { isDone } from '@/services/backend/RequestSrvData'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { showLoading } from '@/ui/overlay'

/** Where the reply tells of each service, and the key under which its status is stored. */
const SERVICES = [
  { part: 'ticket', text: 'statusDic', key: 'MERCHANT_INVOICE_STATUS' },
  { part: 'third', text: 'statusDic', key: 'MERCHANT_ORDER_STATUS' },
  { part: 'pay', text: 'statusStr', key: 'MERCHANT_TRANS_STATUS' },
]

/** Learns which services the merchant has opened, and stores it for the guards and the home page. */
export async function getServiceStatus(merchantId: Code): Promise<void> {
  const same = thisSession()
  showLoading()
  const reply = await AccountCenter.getMerchantServiceStatus({ merchantid: merchantId })
  if (!same()) return
  for (const { part, text, key } of SERVICES) {
    const service = reply.result?.[part]
    const [status, words] = !isDone(reply)
      ? ['-1', '状态查询 网络超时']
      : service
        ? [service.status, service[text]]
        : ['98', '未开通']
    LocalStore.set(key, status)
    LocalStore.set(`${key}_STR`, words)
  }
}
