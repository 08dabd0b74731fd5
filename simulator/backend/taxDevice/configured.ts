import type { Account } from '../shop.ts'
import { merchantOf, openDevice } from './device.ts'

/** The settings of the merchants who have chosen their device: under their own id, and for their employees' stores. */
export function configuredDevices(accounts: Account[]) {
  const settings: Record<string, Record<string, string>> = {}
  for (const account of accounts) {
    const devicetype = account.merchant?.configured
    if (!devicetype) continue
    const { merchantId, skph, nsrsbh, nsrmc, types } = openDevice(account)
    const [jsbh, sblx] = devicetype === '0' ? [`${nsrsbh}~~${skph}`, '1'] : [skph, '0']
    const device = { jsbh, devicetype, sblx, nsrsbh, fplxes: types, nsrmc, sksbbh: skph }
    const stores = accounts.filter((it) => merchantOf(it) === merchantId && it.record.storeId)
    for (const owner of [merchantId, ...stores.map(({ record }) => `store ${record.storeId}`)])
      settings[owner] = { vovudoru_invoice_device: JSON.stringify(device) }
  }
  return settings
}
