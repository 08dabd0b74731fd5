import { flushPromises } from './flush'
import { createBackend, type Backend } from '../simulator/backend/backend.ts'
import { createPhone, type Phone } from '../simulator/phone/phone.ts'

/** The simulated world of the running test: each test begins with a new one. */
export let backend: Backend
export let phone: Phone

export function newWorld(options: Parameters<typeof createPhone>[0] = {}): void {
  backend = createBackend()
  usePhone(options)
}

/** Another phone for the test that is running. */
export function usePhone(options: Parameters<typeof createPhone>[0]): void {
  phone = createPhone(options)
  phone.install(globalThis)
}

globalThis.fetch = (input, init) => backend.handle(new Request(input, init))

/** Leaves the store as a login of this account does. */
export function signedInAs(login: string, more: Record<string, unknown> = {}): void {
  const { platform, record } = backend.shop.accounts.find((account) => account.phone === login)!
  const stored =
    platform === 'own'
      ? { ...record, isKV: '1', platform: '1', ...more }
      : { ...record, merchantId: record.qdMerchantId, xml: record.xml.body.output, isKV: '0', ...more }
  localStorage.setItem('USER_MODEL_BD', JSON.stringify(stored))
  const roles = platform === 'own' ? record.employee_roles : record.xml.body.output.list.group
  if (String(record.departID) === '101')
    localStorage.setItem('jurStr', roles.map((role: { appcode: string }) => `${role.appcode} `).join(''))
}

/** Waits until everything that needs no time has happened. */
export const settled = flushPromises
