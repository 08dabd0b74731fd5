import type { Account } from '../shop.ts'
import { merchantOf, openDevice } from './device.ts'

/** The settings of the merchants who have chosen their device: under their own id, and for their employees' stores. */
export function configuredDevices(accounts: Account[]) {
  const settings: Record<string, Record<string, string>> = {}
  for (const account of accounts) {
    if (!account.merchant?.configured) continue
    const { merchantId, skph, nsrsbh, nsrmc, types, terminals } = openDevice(account)
    const { kpddm, devicetype, sblx } = terminals[0]!
    const device = { jsbh: `${nsrsbh}~~${kpddm}`, devicetype, sblx, nsrsbh, fplxes: types, nsrmc, sksbbh: skph }
    const stores = accounts.filter((it) => merchantOf(it) === merchantId && it.record.storeId)
    for (const owner of [merchantId, ...stores.map(({ record }) => `store ${record.storeId}`)])
      settings[owner] = { vovudoru_invoice_device: JSON.stringify(device) }
  }
  return settings
}
