import { isPartnerPlatform, user, type Code } from '@/account/user'
import { isStore } from '@/services/MerchantService'
import type { Answer } from './askBackEnd'
import { askDevice, type DeviceCall } from './askDevice'
import { requestXml } from './documents/requestXml'
import { asList, textOf } from './documents/xml'

/** A tax device, or a print terminal, as an invoice platform lists it. */
export interface FoundDevice {
  /** What the device is called in every question about it. */
  device: string
  devicetype: string
  sblx: string
  /** The number of its disk. */
  skph: string
  nsrsbh: string
  nsrmc: string
  /** The code and the name of its place in the shop. */
  kpddm: string
  kpdmc: string
  /** Type codes separated by commas; some platforms run them together. */
  fplxdm: string
}

export interface Listing {
  /** Print terminals come in the same list: they are left out, or else kept alone. */
  find?: 'devices' | 'printers'
  /**
   * What a device's name holds behind the taxpayer's number. Where it is the disk's number, boxes and cloud printers
   * go by a number of their own.
   */
  calledBy?: 'kpddm' | 'kpdmc' | 'skph'
}

interface DeviceSearch extends Listing {
  /** The merchant's id on the partner's invoice platform. */
  merchantid: Code
  /** Looks among a store's devices instead of the merchant's. */
  storeid?: Code
  nsrsbh?: string
}

export const partnerMerchantId = () => (isPartnerPlatform() ? user().qdMerchantId : user().merchant_info?.qdMerchantId)

const PRINTER = '9'
const WITH_OWN_NUMBER = ['1', '2']

type Found = { outcome: 'done'; devices: FoundDevice[] } | Exclude<Answer, { outcome: 'done' }>

/** Asks the partner's invoice platform for a merchant's or a store's devices. */
export async function searchDevices(search: DeviceSearch, call: DeviceCall = {}): Promise<Found> {
  const { merchantid, storeid, nsrsbh } = search
  const place = isStore(storeid) ? { searchtype: 2, searchid: storeid } : { searchtype: 1, searchid: merchantid }
  const document = requestXml.terminalmanageZxml({ type: 4, ...place, merchantid, userCode: nsrsbh })
  const answer = await askDevice(document, {
    route: 'accountPassby',
    within: 'output',
    ...call,
    refer: (terminalmanageXml) => ({ ...call.refer?.(terminalmanageXml), terminalmanageXml }),
  })
  return answer.outcome === 'done' ? { outcome: 'done', devices: readDevices(answer.body.list?.group, search) } : answer
}

/** Reads the devices that a search has found, whichever platform and form it came from. */
export const readDevices = (rows: unknown, { find = 'devices', calledBy = 'kpddm' }: Listing = {}): FoundDevice[] =>
  asList(rows)
    .map((row): FoundDevice => {
      const [devicetype, nsrsbh] = [textOf(row.devicetype), textOf(row.nsrsbh)]
      const ownNumber = calledBy === 'skph' && WITH_OWN_NUMBER.includes(devicetype)
      return {
        device: ownNumber ? textOf(row.jsbh) : `${nsrsbh}~~${textOf(row[calledBy])}`,
        devicetype,
        nsrsbh,
        sblx: textOf(row.sblx),
        skph: textOf(row.skph),
        nsrmc: textOf(row.nsrmc),
        kpddm: textOf(row.kpddm),
        kpdmc: textOf(row.kpdmc),
        fplxdm: textOf(row.fplxdm),
      }
    })
    .filter(({ devicetype }) => (devicetype === PRINTER) === (find === 'printers'))
    // Some devices are listed twice.
    .filter(({ device }, at, all) => all.findIndex((other) => other.device === device) === at)
