import { shallowRef, watch } from 'vue'
import { showNoDeviceAlert } from '@/invoice/device/prompts'
import {
  configurationStoreId,
  fetchConfiguredDevice,
  hasStoredDevice,
  UPDATING_DEVICE,
} from '@/invoiceGateway/configuredDevice'
import { defaultDeviceSearched } from '@/invoiceGateway/defaultDevice'
import { askDeviceDetail } from '@/invoiceGateway/deviceDetail'
import { decodeFplxdm } from '@/invoiceGateway/invoiceDictionary'
import { returnCode } from '@/invoiceGateway/returnCode'
import {
  deviceChanges,
  storeDevice,
  storedDevice,
  StoreInvoiceConfigTips,
  type ServerDevice,
} from '@/invoiceGateway/storedDevice'
import { showFailure } from '@/services/ask'
import { isStore } from '@/services/MerchantService'
import { isRiziUser, newInvoicePlat } from '@/session/user'
import { whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { NOTICE } from '@/ui/popups'

const scene = 'NaviInvoiceCtrl'

/** The device record that the invoice home shows. It is the stored one, except after a failed refresh. */
export function homeDevice() {
  const isOpen = whileOpen()
  const config = shallowRef(storedDevice())
  // The search that follows a login may find the device later.
  watch(deviceChanges, () => (config.value = storedDevice()), { flush: 'sync' })

  /** Fetches the device that the server keeps. A device that is chosen meanwhile stays as it is. */
  const loadConfig = () =>
    withLoading(UPDATING_DEVICE, async () => {
      const answer = await fetchConfiguredDevice({
        wanted: () => !hasStoredDevice(),
        log: { service: 2, title: '获取商户配置失败', description: '网络请求失败', scene },
      })
      config.value = storedDevice()
      if (answer.outcome === 'lost') void showFailure(answer, NOTICE)
      const storeId = configurationStoreId()
      if (answer.outcome === 'done' && !answer.reply && storeId && !isStore(storeId)) void tellWithoutStore()
      if (answer.outcome === 'done' && answer.reply && !isRiziUser() && !newInvoicePlat())
        await queryDetail(answer.reply.device)
    })

  /** For a merchant whose record has the text "null" or an empty record in place of a store's id. */
  async function tellWithoutStore(): Promise<void> {
    await defaultDeviceSearched()
    if (isOpen() && !hasStoredDevice()) StoreInvoiceConfigTips()
  }

  /** Asks the device for its invoice types. None is offered until it has named them. */
  async function queryDetail(jsbh: string | undefined): Promise<void> {
    if (!jsbh) return showNoDeviceAlert()
    config.value = { ...config.value, fplxes: [] }
    const answer = await askDeviceDetail(jsbh, config.value.sblx, {
      wanted: () => storedDevice().device === jsbh,
      alert: NOTICE,
      words: { refused: returnCode.queryDeviceError },
      log: { title: '查询设备信息失败', level: 5, scene, refer: { jsbh } },
    })
    if (answer.outcome === 'done' && answer.reply.fplxdm) {
      const { fplxdm, nsrsbh, nsrmc } = answer.reply
      storeDevice({ ...storedDevice(), jsbh, fplxes: decodeFplxdm(fplxdm), nsrsbh, nsrmc } as ServerDevice)
    } else if (answer.outcome !== 'dropped') return
    config.value = storedDevice()
  }

  return { config, loadConfig }
}
