import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { Code } from '@/session/user'

/** Each service's field in the reply, and the key under which its status is stored. */
const SERVICES = [
  { part: 'ticket', text: 'statusDic', key: 'MERCHANT_INVOICE_STATUS' },
  { part: 'third', text: 'statusDic', key: 'MERCHANT_ORDER_STATUS' },
  { part: 'pay', text: 'statusStr', key: 'MERCHANT_TRANS_STATUS' },
] as const

const UNKNOWN = '-1'
/** Stands for the status of a service when its query has failed. */
export const QUERY_FAILED = { status: UNKNOWN, caption: '状态查询 网络超时' }

export const lacksServiceStatus = () => SERVICES.some(({ key }) => LocalStore.get(key, UNKNOWN) === UNKNOWN)

/** Learns which services the merchant has opened, and stores it for the guards and the home page. */
export async function getServiceStatus(merchantId: Code, { silent = false } = {}): Promise<void> {
  const answer = await ask(AccountCenter.getMerchantServiceStatus({ merchantid: merchantId }), { loading: !silent })
  if (answer.outcome === 'dropped') return
  for (const { part, text, key } of SERVICES) {
    // A retry in the background leaves alone what is known already.
    if (answer.outcome !== 'done' && silent && LocalStore.get(key) !== undefined) continue
    const service =
      answer.outcome === 'done'
        ? answer.reply.result?.[part] || { status: '98', [text]: '未开通' }
        : { status: UNKNOWN, [text]: QUERY_FAILED.caption }
    LocalStore.set(key, service.status)
    LocalStore.set(`${key}_STR`, service[text])
  }
}
