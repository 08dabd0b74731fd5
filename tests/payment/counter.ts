import { vi } from 'vitest'
import { takings } from '../../simulator/backend/payments/ledger.ts'
import { backend, phone, settled, signedInAs, startApp, tap } from '../world'

export const [MERCHANT, EMPLOYEE, SIMKEY_MERCHANT] = ['13800000001', '13800000002', '13800000027']

export const merchantId = () => String(JSON.parse(localStorage.getItem('USER_MODEL_BD')!).merchantId)

/** Starts the app signed in, with the terminal record that a login fetches. */
export async function startAs(login: string, options?: Parameters<typeof startApp>[0]): Promise<void> {
  signedInAs(login)
  localStorage.setItem('unionMerchantId_g', merchantId())
  await startApp(options)
}

export async function openCashier(keys = '', order?: [amount: number | string, id: string]): Promise<void> {
  const { clickGatheringShowCashierModalModal } = await import('@/state/cashier')
  await clickGatheringShowCashierModalModal(...(order ?? []))
  await settled()
  for (const key of keys) await tap(key)
}

/** The first argument of each call of a native action. */
export const handedTo = (action: string) => phone.callsOf(`AppVersion.${action}`).map((call) => call.arguments[0])

/** Keeps the replies of a native action back; the returned function gives the oldest call its reply. */
export function holdAction(action: string): (reply: object | string) => Promise<void> {
  const waiting: ((text: string) => void)[] = []
  phone.answerAction(action, () => new Promise((resolve) => waiting.push(resolve)))
  return (reply) => {
    waiting.shift()!(typeof reply === 'string' ? reply : JSON.stringify(reply))
    return settled()
  }
}

export const failAction = (action: string) => phone.answerAction(action, () => Promise.reject(new Error('failed')))

/** Tells how many cents the signed-in merchant has taken since this call, as the back end counts them. */
export function watchMoney(): () => number {
  const list = backend.shop.payments.of(merchantId())
  const before = takings(list)
  return () => takings(list) - before
}

export const useTimers = () => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
