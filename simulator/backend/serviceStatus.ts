import type { Subject } from './backend.ts'
import { merchantAccount } from './merchantData.ts'
import type { Account } from './shop.ts'

const OPENED = { ticket: 2, third: 2, pay: 6 }
const CAPTIONS: Record<number, string> = { 2: '已开通', 3: '已关闭', 6: '已开通', 98: '未开通' }

export function statusOf(account: Account | undefined, service: keyof typeof OPENED) {
  const status = account?.merchant?.statuses?.[service] ?? OPENED[service]
  return { status, caption: CAPTIONS[status] }
}

/** Which services a merchant has opened. */
export const serviceStatus: Subject = ({ accounts }) => ({
  '/api/bizApp/getMerchantStatus'({ merchantid }) {
    const told = (service: keyof typeof OPENED, captionField: string) => {
      const { status, caption } = statusOf(merchantAccount(accounts, merchantid), service)
      return { status, [captionField]: caption }
    }
    return {
      code: 0,
      result: { ticket: told('ticket', 'statusDic'), third: told('third', 'statusDic'), pay: told('pay', 'statusStr') },
    }
  },
})
