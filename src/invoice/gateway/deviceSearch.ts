import { isPartnerPlatform, user, type Code } from '@/account/user'
import { isStore } from '@/services/MerchantService'
import { askDevice, type DeviceAnswer, type DeviceCall } from './askDevice'
import { requestXml } from './requestXml'
import { asList, textOf } from './xml'

/** A tax device, or a print terminal, as the partner's invoice platform lists it. */
export interface FoundDevice {
  /** What the device is called in every question about it. */
  device: string
  devicetype: string
  sblx: string
  /** The number of its disk. */
  skph: string
  nsrsbh: string
  nsrmc: string
  kpdmc: string
  /** Type codes separated by commas. */
  fplxdm: string
}

export interface DeviceSearch {
  /** The merchant's id on the partner's invoice platform. */
  merchantid: Code
  /** Looks among a store's devices instead of the merchant's. */
  storeid?: Code
  nsrsbh?: string
  /** Print terminals come in the same list: they are left out, or else kept alone. */
  find?: 'devices' | 'printers'
  /** The tax-office documents call a tax server by its disk, and other devices by their own number. */
  calledBy?: 'terminal' | 'disk'
}

export const partnerMerchantId = () => (isPartnerPlatform() ? user().qdMerchantId : user().merchant_info?.qdMerchantId)

const PRINTER = '9'

type Found = { outcome: 'done'; devices: FoundDevice[] } | Exclude<DeviceAnswer, { outcome: 'done' }>

/** Asks the partner's invoice platform for a merchant's or a store's devices. */
export async function searchDevices(search: DeviceSearch, call: DeviceCall = {}): Promise<Found> {
  const { merchantid, storeid, nsrsbh, find = 'devices', calledBy = 'terminal' } = search
  const place = isStore(storeid) ? { searchtype: 2, searchid: storeid } : { searchtype: 1, searchid: merchantid }
  const document = requestXml.terminalmanageZxml({ type: 4, ...place, merchantid, userCode: nsrsbh })
  const answer = await askDevice(document, {
    route: 'accountPassby',
    within: 'output',
    ...call,
    refer: (terminalmanageXml) => ({ ...call.refer?.(terminalmanageXml), terminalmanageXml }),
  })
  if (answer.outcome !== 'done') return answer
  const devices = asList(answer.body.list?.group)
    .filter((it) => (textOf(it.devicetype) === PRINTER) === (find === 'printers'))
    .map((it) => describe(it, calledBy))
    // The platform lists some devices twice.
    .filter(({ device }, at, all) => all.findIndex((other) => other.device === device) === at)
  return { outcome: 'done', devices }
}

function describe(found: Record<string, unknown>, calledBy: DeviceSearch['calledBy']): FoundDevice {
  const [devicetype, nsrsbh, skph] = [textOf(found.devicetype), textOf(found.nsrsbh), textOf(found.skph)]
  const ownNumber = calledBy === 'disk' && ['1', '2'].includes(devicetype)
  return {
    device: ownNumber ? textOf(found.jsbh) : `${nsrsbh}~~${calledBy === 'disk' ? skph : textOf(found.kpddm)}`,
    devicetype,
    nsrsbh,
    skph,
    sblx: textOf(found.sblx),
    nsrmc: textOf(found.nsrmc),
    kpdmc: textOf(found.kpdmc),
    fplxdm: textOf(found.fplxdm),
  }
}
