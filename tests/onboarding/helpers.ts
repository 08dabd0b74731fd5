import type { ScreenName } from '@/ui/navigation'
import { backend, openScreen, phone, seen, settled, signedInAs, startApp, tap } from '../world'

export const OWN = '13800000001'
export const EMPLOYEE = '13800000031'
export const PARTNER = '13800000003'

export const ORDER = '/api/user/pos/apply/update'
export const PAY_INFO = '/api/pay/app'
export const NO_CONNECTION = '网络异常，请稍候重试'

export async function openAs(login: string, name: ScreenName): Promise<void> {
  await startApp()
  signedInAs(login)
  await openScreen(name)
}

export async function tapHomeEntry(name: string): Promise<void> {
  const { localEntries } = await import('@/homeEntries/localEntries')
  localEntries.get(name)!()
  await settled()
}

/** The fields of a request without those of the envelope. */
export function ownFields(path: string) {
  const envelope = ['appID', 'appCode', 'appPlat', 'token', 'appVersion', 'patchVersion', 'orgid', 'userPhone']
  return Object.fromEntries(
    Object.entries(backend.sentTo(path).pop()!.fields).filter(([name]) => !envelope.includes(name)),
  )
}

/** How many orders were sent, and how often the Alipay app was started. */
export const counts = () => ({
  orders: backend.sentTo(ORDER).length,
  payments: phone.callsOf('alipay.payment').length,
})

export const card = (text: string) => [...document.querySelectorAll('.item')].findLast((it) => seen(it).includes(text))!

/** Taps the button of the card that holds this text. */
export async function tapCard(text: string): Promise<void> {
  card(text).querySelector('button')!.click()
  await settled()
}

export const chooseAlipay = () => tap('支付宝支付')

/** The plugin answers only when the returned function is called. */
export function holdAlipay(): (resultStatus: string) => Promise<void> {
  let answer = (_reply: object) => {}
  phone.answer('alipay.payment', () => new Promise((resolve) => (answer = resolve)))
  return (resultStatus) => (answer({ resultStatus }), settled())
}
