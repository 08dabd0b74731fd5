/*
 * Opens a merchant's device when it is first needed, fills it with four invoices and a history,
 * and keeps it in a map so that later requests meet the same state. A search by find opens devices
 * as it goes through the accounts, because the names and invoices it compares belong to the
 * device.
 */
import type { Fields } from '../fields.ts'
import type { Account } from '../shop.ts'
import { written } from './dates.ts'
import { merchantOf, openDevice, type TaxDevice } from './device.ts'
import { addHistory } from './history.ts'
import { invoicesOf, issue } from './issuing.ts'

/** An invoice of one kind of goods; the price includes tax. */
function sale(spmc: string, quantity: number, price: number, sl: number, more: Fields): Fields {
  // For 24 pieces at 2 with a rate of 0.13, total is 48, net 42.4779, se '5.52' and dj '1.769912'.
  // The line's je is the net '42.48', while the invoice's je is the total '48.00'.
  const total = quantity * price
  const net = total / (1 + sl)
  const se = (total - net).toFixed(2)
  const dj = (net / quantity).toFixed(6)
  const groups = [{ fphxz: '0', spmc, spbmjc: '', spsl: `${quantity}`, dj, je: net.toFixed(2), se, sl: `${sl}` }]
  // more comes last, so a caller can replace the defaults, as the '007' and '025' invoices do with
  // fplxdm.
  return { fplxdm: '026', kplx: '0', je: total.toFixed(2), se, groups, kpr: '陈晨', ...more }
}

const COMPANY = {
  ghdwmc: '宁波海川贸易有限公司',
  ghdwsbh: '91330200MA2DEMO21K',
  ghdwdzdh: '宁波市江北区人民路 132 号 0574-87000021',
  ghdwyhzh: '宁波银行江北支行 24010122000345678',
}

/** The shop has been open for some days. */
function issueFirstInvoices(device: TaxDevice): TaxDevice {
  const daysAgo = (days: number) => ({ kprq: written(new Date(Date.now() - days * 86_400_000)) })
  const common = { nsrsbh: device.nsrsbh, xsfmc: device.nsrmc, unionMerchantId: device.merchantId }
  issue(device, sale('餐费', 1, 268, 0.06, { ...common, ...daysAgo(3), ...COMPANY, fplxdm: '007' }))
  issue(device, sale('矿泉水', 24, 2, 0.13, { ...common, ...daysAgo(2), ...COMPANY, sprsjh: '13800000021' }))
  issue(device, sale('龙井茶', 1, 128, 0.13, { ...common, ...daysAgo(1), ghdwmc: '个人', sprsjh: '13800000022' }))
  issue(device, sale('矿泉水', 6, 2, 0.13, { ...common, ...daysAgo(1), ghdwmc: '个人', fplxdm: '025' }))
  // The values must be 0 before invoicesOf runs; its result is dropped here. Setting keys that
  // exist adds no entries, so the loop ends.
  for (const fpqqlsh of device.underWay.keys()) device.underWay.set(fpqqlsh, 0)
  invoicesOf(device)
  return device
}

/** Every merchant's device, created at its first request. */
export function taxDevices(accounts: Account[]) {
  const open = new Map<string, TaxDevice>()
  function deviceOf(account: Account): TaxDevice {
    const merchant = merchantOf(account)
    // The key is the merchant, so accounts of the same merchant share one device.
    if (!open.has(merchant)) open.set(merchant, addHistory(issueFirstInvoices(openDevice(account)), accounts))
    return open.get(merchant)!
  }
  const all = () => accounts.map(deviceOf)

  return {
    all,
    /** By document kind: the refusal that every device responds with. */
    refusals: {} as Record<string, Fields | undefined>,
    /** Finds the device that a request is about: by its number, its merchant's, or the number of an invoice. */
    find(asked: Fields): TaxDevice | undefined {
      const { jsbh, nsrsbh, userCode, sh, merchantid, merchantId, unionMerchantId, shId, fpqqlsh } = asked
      // Empty fields are dropped, and a name counts up to its first '~~': 'A1~~B2' is looked up as
      // 'A1'.
      const named = [jsbh, nsrsbh, userCode, sh, merchantid, merchantId, unionMerchantId, shId]
        .filter(Boolean)
        .map((name) => String(name).split('~~')[0]!)
      const isMeant = ({ names, invoices }: TaxDevice) =>
        named.some((name) => names.includes(name)) || invoices.some((invoice) => invoice.fpqqlsh === fpqqlsh)
      // The first account that matches wins; without a match the result is undefined.
      const account = accounts.find((it) => isMeant(deviceOf(it)))
      return account && deviceOf(account)
    },
  }
}
