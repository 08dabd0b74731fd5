import { LocalStore } from '@/platform/LocalStore'
import type { AskResult } from '@/services/ask'
import { isCode, required } from '@/services/backend/reply'
import type { Code } from '@/session/user'
import { textOf } from '@/ui/text'

export interface ServiceStatus {
  status: Code
  caption: string
}

/** A service that the merchant applies for, closes and opens again. */
export interface Service {
  name: string
  type: 'invoice' | 'takeout'
  storedKey: 'MERCHANT_INVOICE_STATUS' | 'MERCHANT_ORDER_STATUS'
  askStatus: (loading: boolean) => Promise<AskResult<ServiceStatus>>
}

export const OPENED = '2'
export const CLOSED = '3'
export const NOT_APPLIED = ['98', '99']

/** For a change whose answer is lost: the page then loads anew what the back end holds. */
export const RESULT_UNKNOWN = '网络异常，结果未知'

/** For a `read`: a response without a status counts as lost, so that it doesn't erase the stored one. */
export const requireStatus = (status: Code | undefined, caption: string | undefined): ServiceStatus =>
  required(isCode(status) && { status, caption: textOf(caption) })

export function storeStatus({ storedKey }: Service, found: ServiceStatus): ServiceStatus {
  LocalStore.set(storedKey, found.status)
  LocalStore.set(`${storedKey}_STR`, found.caption)
  return found
}

/** Fetches and stores the status after a change, in the background. A failure changes nothing and gives nothing. */
export async function updateStatus(service: Service): Promise<ServiceStatus | undefined> {
  const answer = await service.askStatus(false)
  return answer.outcome === 'done' ? storeStatus(service, answer.reply) : undefined
}
