/*
 * Finds the signed-in merchant's invoicing devices and turns the rows into a selection, a value to
 * save and names to show. `startDeviceSearches` picks the searches by platform and user and
 * returns their promises unmerged, so joining the lists and judging whether they are complete is
 * left to the caller. The other exported helpers work on the rows they are given and keep nothing
 * between calls.
 */
import { askBackEnd, type GatewayLog } from '@/invoiceGateway/askBackEnd'
import { partnerStoreId } from '@/invoiceGateway/configuredDevice'
import { readDevices, searchDevices, type FoundDevice } from '@/invoiceGateway/deviceSearch'
import { typeCodes } from '@/invoiceGateway/invoiceDictionary'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { returnCode } from '@/invoiceGateway/returnCode'
import type { ServerDevice } from '@/invoiceGateway/storedDevice'
import type { AskResult } from '@/services/ask'
import { isZero, type Fields } from '@/services/backend/reply'
import { isNBGXUser, isPartnerPlatform, isRiziUser, seller, type Code } from '@/session/user'

/**
 * The save and disk-binding logs in saveDevice.ts are built from this as well, so a changed level
 * or scene reaches them too.
 */
export const configLog = (title: string, more: { sentAs?: string; refer?: Fields; only?: 'lost' } = {}) =>
  ({ service: 2, level: 5, title, scene: 'InvoiceConfigCtrl', ...more }) as const

type Search = Promise<AskResult<FoundDevice[]>>

const platformLog = (sentAs: string): GatewayLog => configLog('开票配置岫联平台设备查询失败', { sentAs })

const searchSKDevices = (merchantid: Code, wanted: () => boolean): Search =>
  searchDevices(
    { merchantid, storeid: partnerStoreId(), nsrsbh: seller().xsfnsrsbh },
    {
      wanted,
      route: isNBGXUser() ? 'bassby' : 'accountPassby',
      words: { refused: returnCode.invoiceConfigPlatformQueryError },
      log: platformLog('terminalmanageXml'),
    },
  )

const searchSKDevices_json = (merchantid: Code | undefined, wanted: () => boolean): Search =>
  askBackEnd(
    InvoiceService.searchSKDevices_json,
    { searchtype: 5, searchid: seller().xsfnsrsbh, merchantid },
    {
      wanted,
      done: isZero,
      read: ({ list }) => readDevices(list, { calledBy: 'kpdmc' }),
      log: platformLog('terminalmanage_json'),
    },
  )

const searchTerminals = (merchantid: Code | undefined, wanted: () => boolean): Search =>
  askBackEnd(
    InvoiceService.searchTerminals,
    { merchant_type: 1, merchantid },
    {
      wanted,
      done: isZero,
      read: ({ terminals }) => readDevices(terminals),
      log: configLog('开票配置终端获取接口查询失败', { sentAs: 'searchTerminals' }),
    },
  )

/** Starts every search that lists devices of the signed-in merchant. */
export function startDeviceSearches(wanted: () => boolean): Search[] {
  const merchantId = seller().unionMerchantId
  // This platform's search needs a merchant id, so without one nothing is started and the caller
  // gets an empty array. The searches below accept an undefined id and start regardless.
  if (isPartnerPlatform()) return merchantId ? [searchSKDevices(merchantId, wanted)] : []
  // `map` starts the searches side by side, and their promises keep the order of this array.
  return (isRiziUser() ? [searchSKDevices_json, searchTerminals] : [searchTerminals]).map((search) =>
    search(merchantId, wanted),
  )
}

/**
 * `device` becomes `jsbh` and `skph` becomes `sksbbh`; `findSelectedDevice` compares the same
 * pairs to find the row again.
 */
export const selectionOf = ({ device, devicetype, sblx, nsrsbh, fplxdm, skph }: FoundDevice): ServerDevice => ({
  jsbh: device,
  devicetype,
  sblx,
  nsrsbh,
  fplxes: typeCodes(fplxdm),
  sksbbh: skph,
})

/** The selected device's row. Devices that share a number are told apart by their disks. */
export function findSelectedDevice(
  selected: ServerDevice | undefined,
  devices: FoundDevice[],
): FoundDevice | undefined {
  const rows = devices.filter(({ device }) => device === selected?.jsbh)
  // A disk that is unset or no longer listed falls back to the first row of that number: with rows
  // A/d1 and A/d2, the choice A/d2 finds the second and A/d9 the first.
  return rows.find(({ skph }) => skph === selected?.sksbbh) ?? rows[0]
}

/** What the server keeps of the choice, in the order of its fields. An incomplete list doesn't erase the kind. */
export function valueToSave(selected: ServerDevice, devices: FoundDevice[], isListComplete: boolean): ServerDevice {
  const { jsbh, devicetype, nsrsbh, fplxes, nsrmc } = selected
  const rows = devices.filter(({ device }) => device === jsbh)
  const unlistedKind = isListComplete ? '' : (selected.sblx ?? '')
  // `||` also passes over an empty kind. If A/d1 has none and A/d2 has '3', choosing A/d1 saves
  // '3'.
  const sblx = findSelectedDevice(selected, devices)?.sblx || rows.find((row) => row.sblx)?.sblx || unlistedKind
  // A disk already chosen stands. Otherwise the last row of that number supplies it, and with no
  // such row the selection's own value stays.
  const sksbbh = selected.sksbbh || (rows[rows.length - 1]?.skph ?? selected.sksbbh)
  return { jsbh, devicetype, sblx, nsrsbh, fplxes, nsrmc, sksbbh }
}

/** Each device by its number; the disk's number is added where two would read the same. */
export const deviceNames = (devices: FoundDevice[]) =>
  devices.map((row) => {
    // Rows are compared by identity, so a row is not its own double: A/d1, A/d2 and B/d3 read
    // A（d1）, A（d2） and B.
    const isShared = devices.some((other) => other !== row && other.device === row.device)
    return isShared && row.skph ? `${row.device}（${row.skph}）` : row.device
  })
