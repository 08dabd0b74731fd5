import type { AskResult } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { isStore } from '@/services/MerchantService'
import type { Code } from '@/session/user'
import { textOf } from '@/ui/text'
import { askDevice, type DeviceOptions } from './askDevice'
import { requestXml } from './documents/requestXml'

/** A tax device, or a print terminal, as an invoice platform lists it. */
export interface FoundDevice {
  /** The device's id in every request. */
  device: string
  devicetype: string
  sblx: string
  /** The number that the platform lists for it. */
  jsbh: string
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

export interface DeviceListOptions {
  /** Print terminals come in the same list: they are left out, or else kept alone. */
  find?: 'devices' | 'printers'
  /**
   * What a device's name holds behind the taxpayer's number. Where it is the disk's number, boxes and cloud printers
   * go by a number of their own.
   */
  calledBy?: 'kpddm' | 'kpdmc' | 'skph'
}

interface DeviceSearch extends DeviceListOptions {
  /** The merchant's id on the partner's invoice platform. */
  merchantid: Code
  /** Looks among a store's devices instead of the merchant's. */
  storeid?: Code
  nsrsbh?: string
}

const PRINTER = '9'
const WITH_OWN_NUMBER = ['1', '2']

/** Asks the partner's invoice platform for a merchant's or a store's devices. */
export function searchDevices(
  search: DeviceSearch,
  options: DeviceOptions<FoundDevice[]> = {},
): Promise<AskResult<FoundDevice[]>> {
  const { merchantid, storeid, nsrsbh } = search
  const place = isStore(storeid) ? { searchtype: 2, searchid: storeid } : { searchtype: 1, searchid: merchantid }
  const document = requestXml.terminalmanageZxml({ type: 4, ...place, merchantid, userCode: nsrsbh })
  return askDevice(document, {
    route: 'accountPassby',
    within: 'output',
    ...options,
    read: ({ list }) => readDevices(list?.group, search),
  })
}

/** Reads the devices that a search has found, whichever platform and form it came from. Each is listed once. */
export function readDevices(
  rows: unknown,
  { find = 'devices', calledBy = 'kpddm' }: DeviceListOptions = {},
): FoundDevice[] {
  const devices = asList(rows)
    .map((row): FoundDevice => {
      const [devicetype, nsrsbh, jsbh] = [textOf(row.devicetype), textOf(row.nsrsbh), textOf(row.jsbh)]
      const ownNumber = calledBy === 'skph' && WITH_OWN_NUMBER.includes(devicetype)
      return {
        device: ownNumber ? jsbh : `${nsrsbh}~~${textOf(row[calledBy])}`,
        devicetype,
        nsrsbh,
        jsbh,
        sblx: textOf(row.sblx),
        skph: textOf(row.skph),
        nsrmc: textOf(row.nsrmc),
        kpddm: textOf(row.kpddm),
        kpdmc: textOf(row.kpdmc),
        fplxdm: textOf(row.fplxdm),
      }
    })
    .filter(({ devicetype }) => (devicetype === PRINTER) === (find === 'printers'))
  if (calledBy !== 'skph') return joinDevices(devices)
  return devices.filter(({ device }, at) => devices.findIndex((other) => other.device === device) === at)
}

const differ = (a: string, b: string) => !!a && !!b && a !== b

/** A row with nothing behind "~~" has no number that it could share. */
const isSameDevice = (a: FoundDevice, b: FoundDevice) =>
  a.device === b.device && !a.device.endsWith('~~') && !differ(a.skph, b.skph) && !differ(a.jsbh, b.jsbh)

/** Platforms list some devices twice. The first row stays, and later ones fill in what it lacks. */
export function joinDevices(rows: FoundDevice[]): FoundDevice[] {
  const devices: FoundDevice[] = []
  for (const row of rows) {
    const first = devices.find((device) => isSameDevice(device, row))
    if (!first) devices.push({ ...row })
    else for (const name of Object.keys(row) as (keyof FoundDevice)[]) first[name] ||= row[name]
  }
  return devices
}
