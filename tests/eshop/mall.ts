import { expect, vi } from 'vitest'
import { pass, phone, settled, signedInAs, stopApp } from '../world'

export const MERCHANT = '13800000001'

export const LIST = '/api/mall/sku/list'
export const DETAIL = '/api/mall/sku/detail'
export const SEARCH = '/api/mall/sku/search'
export const CART = '/api/mall/submit/productCart'
export const ORDER = '/api/mall/submit/order'
export const ORDERS = '/api/mall/query/settlements'
export const PAY = '/api/pay/app'

/** Hands an account to the native part, as the app does at a login. The app's own store stays empty. */
export function publishLogin(login: string | null): void {
  if (login) signedInAs(login)
  phone.kept.setItem('native:logininfo', localStorage.getItem('USER_MODEL_BD') ?? '{}')
  localStorage.clear()
}

/** Loads a mall page as the web view does, such as "orders?status=1". Timers wait until a test advances them. */
export async function openMall(page: string, login: string | null = MERCHANT): Promise<void> {
  await stopApp()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  publishLogin(login)
  vi.resetModules()
  document.body.innerHTML = '<div id="root"></div>'
  history.replaceState(null, '', `/eshop/${page.replace(/(?=\?)|$/, '/index.html')}`)
  await import('@/eshop/main')
  await Promise.all([import('@/ui/popups/PopupHost.vue'), import('@/ui/lists/SearchBox.vue')])
  await settled()
  expect(await openPages()).toHaveLength(1)
}

/** From the first to the one on top, as `openMall` names them. */
export async function openPages(): Promise<string[]> {
  const { screens } = await import('@/ui/navigation')
  return screens.all.map(({ name, params }) => name.split('/')[1]! + params.search)
}

/** Opens a page above the current one. */
export async function pushPage(page: string): Promise<void> {
  const { push } = await import('@/eshop/routes/navigator')
  push(`../${page.replace(/(?=\?)|$/, '/index.html')}`)
  await settled()
  await pass(400)
}

/** The web view's own back. */
export async function goBack(): Promise<void> {
  history.back()
  await pass(0)
  await pass(400)
}

export const toasted = async () => (await import('@/ui/popups')).toast.text
export const payments = () => phone.callsOf('alipay.payment').length
