import { LocalStore } from '@/platform/LocalStore'
import { ask, showFailure, type FailureLog } from '@/services/ask'
import type { Fields } from '@/services/backend/reply'
import { MerchantService } from '@/services/MerchantService'
import { thisSession } from '@/session/session'
import {
  isEmployee,
  isMerchant,
  isNBGXUser,
  isPartnerPlatform,
  partnerMerchantId,
  user,
  type Code,
} from '@/session/user'
import { holdLoading } from '@/ui/overlay'
import { NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { delay } from '@/ui/waiting'
import { askDevice } from './askDevice'
import { hasStoredDevice, partnerStoreId, UPDATING_DEVICE } from './configuredDevice'
import { askDeviceDetail } from './deviceDetail'
import { searchDevices, type FoundDevice } from './deviceSearch'
import { requestXml } from './documents/requestXml'
import { decodeFplxdm, getFplxdeArr } from './invoiceDictionary'
import { InvoiceService } from './InvoiceService'
import { returnCode } from './returnCode'
import { SERVER_COPY, serverDevice, storeDevice, StoreInvoiceConfigTips, type ServerDevice } from './storedDevice'

/** A slow device mustn't block payments: after this time the search continues in the background. */
const LONGEST_OVERLAY_MS = 10_000

/** One run of the search for the default device. */
interface Lookup {
  merchantId: Code
  /** Whether there is still a device to be found: nobody else has signed in, and nobody has chosen one meanwhile. */
  wanted: () => boolean
  /** Whether the user hears that there is no device. */
  tells: boolean
}

let running = Promise.resolve()

/** Resolves once the search that is under way, if any, has ended. */
export const defaultDeviceSearched = () => running

/** Finds the merchant's tax device when none is stored. */
export const setDefaultInvoiceDevice = (merchantId: Code, { silent = false } = {}): Promise<void> =>
  (running = findDevice(merchantId, silent))

async function findDevice(merchantId: Code, silent: boolean): Promise<void> {
  const same = thisSession()
  // For a merchant handed over by another app the invoice home opens at once, and tells whoever has no store.
  const tells = !silent && (user().source !== 'channelAuth' || !!partnerStoreId())
  const lookup = { merchantId, tells, wanted: () => same() && !hasStoredDevice() }
  if (!lookup.wanted()) return
  if (partnerStoreId()) return searchSKDevices(lookup)
  const release = silent ? () => {} : holdLoading(UPDATING_DEVICE)
  setTimeout(release, LONGEST_OVERLAY_MS)
  await loadConfig(lookup).finally(release)
}

const log = (title: string, refer?: Fields): FailureLog => ({
  service: 2,
  title,
  description: '网络请求错误',
  scene: 'app',
  refer,
})

/** Takes over the device that the server keeps; where it keeps none, the devices of whoever has a store are searched. */
async function loadConfig(lookup: Lookup): Promise<void> {
  const { merchantId, wanted, tells } = lookup
  const storeId = isPartnerPlatform() ? user().xml?.storeid : isEmployee() ? user().storeId : ''
  const answer = await ask(MerchantService.queryConfig(merchantId, storeId), {
    wanted,
    log: log('获取商户发票配置失败'),
  })
  if (answer.outcome !== 'done') return
  const kept = serverDevice(answer.reply)
  if (kept) storeDevice(kept)
  // The text "null" and an empty record mean no store, on a platform that supports the device search.
  else if (storeId) await searchSKDevices(lookup)
  else if (tells) StoreInvoiceConfigTips()
}

/** Asks the partner's platform for the merchant's devices, and takes the device when there's exactly one. */
async function searchSKDevices(lookup: Lookup): Promise<void> {
  const { wanted, tells } = lookup
  // The platform needs a moment after a login.
  await delay(1500)
  const merchantid = partnerMerchantId()
  if (!merchantid || !wanted()) return
  const storeid = partnerStoreId()
  const found = await searchDevices(
    { merchantid, storeid, nsrsbh: isPartnerPlatform() ? user().nsrsbh : '' },
    {
      wanted,
      route: isNBGXUser() ? 'bassby' : 'accountPassby',
      words: { refused: returnCode.invoiceConfigPlatformQueryError, lost: '网络请求错误' },
      log: { title: '获取岫联平台终端设备失败', scene: 'app', sentAs: 'terminalmanageXml' },
    },
  )
  if (found.outcome === 'refused' && tells) void showFailure(found, NOTICE)
  if (found.outcome !== 'done' || found.reply.length !== 1) return
  await (storeid && !isNBGXUser() ? takeForStore : queryDetail)(found.reply[0]!, storeid, lookup)
}

const detailLog = ({ device, sblx }: FoundDevice): FailureLog => ({
  ...log('获取岫联平台终端设备详情信息失败', { jsbh: device, sblx }),
  only: 'lost',
})

const saveConfig = (merchantId: Code, device: ServerDevice, storeId: Code) =>
  MerchantService.saveConfig(merchantId, SERVER_COPY, JSON.stringify(device), storeId)

/** A store's device is stored at once, whatever the server responds. */
async function takeForStore(found: FoundDevice, storeId: Code, { merchantId }: Lookup): Promise<void> {
  const { device: jsbh, devicetype, sblx, nsrsbh, nsrmc, skph: sksbbh } = found
  const device = { jsbh, devicetype, sblx, nsrsbh, fplxes: getFplxdeArr(found.fplxdm), nsrmc, sksbbh }
  storeDevice(device)
  await ask(saveConfig(merchantId, device, storeId), { log: detailLog(found) })
}

/** Reads the device's detail. The device is stored once the server has accepted it. */
async function queryDetail(found: FoundDevice, storeId: Code, { merchantId, wanted }: Lookup): Promise<void> {
  const { device: jsbh, devicetype, sblx, skph: sksbbh } = found
  const options = { wanted, log: { ...detailLog(found), level: 5 as const } }
  const detail = await askDeviceDetail(jsbh, sblx, options)
  if (detail.outcome !== 'done' || !Object.keys(detail.reply).length) return
  const { nsrsbh, nsrmc, fplxdm } = detail.reply
  const device = { jsbh, devicetype, sblx, nsrsbh, fplxes: decodeFplxdm(fplxdm), nsrmc, sksbbh } as ServerDevice
  // Without a store's id it would replace the device that the merchant has chosen.
  if (storeId || isMerchant()) {
    const saved = await ask(saveConfig(merchantId, device, storeId), options)
    if (saved.outcome !== 'done') return
  }
  storeDevice(device)
  void ask(InvoiceService.SKPBind({ ...detail.reply, unionMerchantId: merchantId, storeid: storeId }))
}

/** Learns which kind of user of the Ningbo platform the merchant is. */
export async function getNBUserType(nsrsbh: string, orgid: Code): Promise<void> {
  const answer = await askDevice(requestXml.GETUSERTYPE(nsrsbh), {
    orgid,
    log: { title: '宁波用户类型信息查询失败', scene: 'app', sentAs: 'GETUSERTYPExml' },
  })
  if (answer.outcome === 'done') LocalStore.set('NB_USER_TYPE', textOf(answer.reply.type))
}
