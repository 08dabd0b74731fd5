import { thisSession } from '@/account/session'
import { getQdStoreId, isEmployee, isNBGXUser, isPartnerPlatform, user, type Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { AliLogSrv } from '@/services/AliLogSrv'
import { isDone, type Fields } from '@/services/backend/RequestSrvData'
import { isStore, MerchantService } from '@/services/MerchantService'
import { hideLoading, showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { askDevice } from './askDevice'
import { partnerMerchantId, searchDevices, type FoundDevice } from './deviceSearch'
import { requestXml } from './documents/requestXml'
import { textOf } from './documents/xml'
import { decodeFplxdm, getFplxdeArr } from './invoiceDictionary'
import { InvoiceService } from './InvoiceService'
import { returnCode } from './returnCode'
import {
  SERVER_COPY,
  serverDevice,
  storeDevice,
  storedDevice,
  StoreInvoiceConfigTips,
  type ServerDevice,
} from './storedDevice'

/** Whether there is still a device to be found: nobody else has signed in, and nobody has chosen one meanwhile. */
function lookup(): () => boolean {
  const same = thisSession()
  return () => same() && !Object.keys(storedDevice()).length
}

/** Finds the merchant's tax device after a login when none is stored. */
export async function setDefaultInvoiceDevice(merchantId: Code): Promise<void> {
  const lacking = lookup()
  if (lacking()) await (isStore(getQdStoreId()) ? searchLater(merchantId) : loadConfig(merchantId))
}

/** The platform needs a moment after a login. */
async function searchLater(merchantId: Code): Promise<void> {
  const lacking = lookup()
  await new Promise((resolve) => setTimeout(resolve, 1500))
  if (lacking()) await searchSKDevices(merchantId)
  else hideLoading()
}

/** Takes over the device that the server keeps; where it keeps none, the devices of whoever has a store are searched. */
export async function loadConfig(merchantId: Code): Promise<void> {
  const lacking = lookup()
  showLoading('正在更新开票信息，请稍候...')
  const storeId = isPartnerPlatform() ? user().xml?.storeid : isEmployee() ? user().storeId : ''
  const reply = await MerchantService.queryConfig(merchantId, storeId).catch(() => {})
  if (!lacking()) return hideLoading()
  const kept = reply && serverDevice(reply)
  // The text "null" and an empty record stand for no store, but on a platform that can be asked for devices.
  if (reply && isDone(reply) && !kept && storeId) return searchLater(merchantId)
  hideLoading()
  if (!reply || !isDone(reply)) logFailure('获取商户发票配置失败')
  else if (kept) storeDevice(kept)
  else StoreInvoiceConfigTips()
}

/** Asks the partner's platform for the merchant's devices, and takes the device when there's exactly one. */
export async function searchSKDevices(merchantId: Code): Promise<void> {
  const merchantid = partnerMerchantId()
  if (!merchantid) return hideLoading()
  const lacking = lookup()
  const storeid = isStore(getQdStoreId()) ? getQdStoreId() : ''
  const found = await searchDevices(
    { merchantid, storeid, nsrsbh: isPartnerPlatform() ? user().nsrsbh : '' },
    {
      route: isNBGXUser() ? 'bassby' : 'accountPassby',
      advise: returnCode.invoiceConfigPlatformQueryError,
      logTitle: '获取岫联平台终端设备失败',
      refer: () => ({ sceneEntry: 'app' }),
      unreached: '网络请求错误',
    },
  )
  if (lacking() && found.outcome === 'done' && found.devices.length === 1) {
    const [device] = found.devices as [FoundDevice]
    await (storeid && !isNBGXUser()
      ? takeForStore(device, merchantId, storeid)
      : queryDetail(device, merchantId, storeid))
  }
  hideLoading()
  if (lacking() && found.outcome === 'refused') void showAlert(found.text, { title: '提示' })
}

const saveConfig = (merchantId: Code, device: ServerDevice, storeId: Code) =>
  MerchantService.saveConfig(merchantId, SERVER_COPY, JSON.stringify(device), storeId)

/** A store's device counts at once, whatever the server makes of it. */
async function takeForStore(found: FoundDevice, merchantId: Code, storeId: Code): Promise<void> {
  const { device: jsbh, devicetype, sblx, nsrsbh, nsrmc, skph: sksbbh } = found
  const device = { jsbh, devicetype, sblx, nsrsbh, fplxes: getFplxdeArr(found.fplxdm), nsrmc, sksbbh }
  storeDevice(device)
  await saveConfig(merchantId, device, storeId).catch(() => logDetailFailure(found))
}

/** Reads what the device can do; it counts once the server has accepted it. */
async function queryDetail(found: FoundDevice, merchantId: Code, storeId: Code): Promise<void> {
  const lacking = lookup()
  const { device: jsbh, devicetype, sblx, skph: sksbbh } = found
  try {
    const detail = await InvoiceService.queryDeviceInfo(jsbh, sblx)
    if (!lacking() || !isDone(detail)) return
    const { nsrsbh, nsrmc, fplxdm } = detail.data
    const device = { jsbh, devicetype, sblx, nsrsbh, fplxes: decodeFplxdm(fplxdm), nsrmc, sksbbh }
    const saved = await saveConfig(merchantId, device, storeId)
    if (!lacking() || !isDone(saved)) return
    storeDevice(device)
    InvoiceService.SKPBind({ ...detail.data, unionMerchantId: merchantId, storeid: storeId }).catch(() => {})
  } catch {
    logDetailFailure(found)
  }
}

const logFailure = (title: string, refer: Fields = {}) =>
  void AliLogSrv.logger(2, 5, { title, description: '网络请求错误', refer: { sceneEntry: 'app', ...refer } })

const logDetailFailure = ({ device, sblx }: FoundDevice) =>
  logFailure('获取岫联平台终端设备详情信息失败', { jsbh: device, sblx })

/** Learns which kind of user of the Ningbo platform the merchant is. */
export async function getNBUserType(nsrsbh: string, orgid: Code): Promise<void> {
  const same = thisSession()
  const answer = await askDevice(requestXml.GETUSERTYPE(nsrsbh), {
    orgid,
    logTitle: '宁波用户类型信息查询失败',
    refer: (GETUSERTYPExml) => ({ sceneEntry: 'app', GETUSERTYPExml }),
  })
  if (same() && answer.outcome === 'done') LocalStore.set('NB_USER_TYPE', textOf(answer.body.type))
}
