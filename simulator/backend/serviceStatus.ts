/*
 * Tells and changes the numeric status of a merchant's services. Reading falls back on a default
 * where nothing was stored; writing puts the status on the account in the shared shop, so later
 * reads through statusOf see it.
 */
import { merchantAccount } from './merchantData.ts'
import type { Account } from './shop.ts'
import type { Subject } from './subject.ts'

const OPENED = { ticket: 2, third: 2, pay: 6 }
const CAPTIONS: Record<number, string> = { 2: '已开通', 3: '已关闭', 5: '审核中', 6: '已开通', 98: '未开通' }

export function statusOf(account: Account | undefined, service: keyof typeof OPENED) {
  // An unknown account, or a service whose status was never set, counts as opened.
  const status = account?.merchant?.statuses?.[service] ?? OPENED[service]
  return { status, caption: CAPTIONS[status] }
}

export function setStatus(account: Account, service: keyof typeof OPENED, status: number): void {
  // Both levels are copied first, so the merchant's other data and the other services' statuses
  // stay, and an account without `merchant` gets one.
  account.merchant = { ...account.merchant, statuses: { ...account.merchant?.statuses, [service]: status } }
}

const SWITCHED: Record<string, keyof typeof OPENED> = { invoice: 'ticket', takeout: 'third' }

/** Which services a merchant has opened; closing one and opening it again. */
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
  '/api/merchant/invoice/closebussiness'({ merchantid, status, type }) {
    const [account, service] = [merchantAccount(accounts, merchantid), SWITCHED[type]]
    if (!account || !service) return { code: 1, des: '商户或业务不存在' }
    // With nothing stored, invoice stands at 2: asking for 2 is refused, asking for 3 is stored.
    if (statusOf(account, service).status === Number(status)) return { code: 1, des: '业务状态已变更' }
    setStatus(account, service, Number(status))
    return { code: 0 }
  },
})
