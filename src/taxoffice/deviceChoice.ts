import { reactive } from 'vue'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { searchDevices, type FoundDevice } from '@/invoiceGateway/deviceSearch'
import { kvInvoiceOpFactory } from '@/invoiceGateway/invoiceDictionary'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { returnCode } from '@/invoiceGateway/returnCode'
import { partnerMerchantId, type Code } from '@/session/user'
import type { LoadState } from '@/ui/loadState'
import { onEnter } from '@/ui/navigation'
import { NOTICE, showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'
import { errorLog, noChoice, stateAfter } from './shared'

/** `jsbh` is the key by which every document of the tax office names the device. */
type TaxOfficeDevice = Pick<FoundDevice, 'jsbh' | 'devicetype' | 'sblx'>

interface Options {
  label: string
  /** The overlay's text during the search. */
  loading: string
  scene: string
  /** Also asks for one of the device's invoice types. */
  type?: { label: string; logTitle: string }
}

/** The choice of a device for `<DeviceFields>`. At every entry of the screen it is cleared and the devices are searched. */
export function deviceChoice({ label, loading, scene, type }: Options) {
  const [newestSearch, newestTypes] = [latest(), latest()]

  const choice = reactive({
    label,
    typeLabel: type?.label,
    devices: [] as TaxOfficeDevice[],
    fplxes: [] as { fplxdm: string; fplxName: string }[],
    kpsb: '',
    fplx: '',
    /** Of the devices and then, once one of them is chosen, of its types. */
    state: 'idle' as LoadState,

    get deviceOptions(): { text: string; value: string }[] {
      return [noChoice(), ...choice.devices.map(({ jsbh }) => ({ text: jsbh, value: jsbh }))]
    },
    get typeOptions(): { text: string; value: string }[] {
      return [noChoice(), ...choice.fplxes.map(({ fplxdm, fplxName }) => ({ text: fplxName, value: fplxdm }))]
    },
    queryDetailByIndex,
    chooseType: (fplx: Code): void => void (choice.fplx = String(fplx)),
    retry: () => (type && choice.kpsb ? queryDetailByIndex(choice.kpsb) : load()),
  })

  /** Choosing the same device again repeats a type query that gave nothing. */
  function queryDetailByIndex(key: Code): void {
    if (key === choice.kpsb && (!key || choice.fplxes.length)) return
    Object.assign(choice, { kpsb: String(key), fplx: '', fplxes: [] })
    const wanted = newestTypes()
    if (!type) return
    choice.state = 'done'
    if (key) void queryFplx(String(key), type.logTitle, wanted)
  }

  async function queryFplx(jsbh: string, logTitle: string, wanted: () => boolean): Promise<void> {
    choice.state = 'loading'
    const answer = await askBackEnd(InvoiceService.queryDeviceInfo, jsbh, {
      wanted,
      loading: '查询中...',
      alert: NOTICE,
      log: errorLog(logTitle, scene, { refer: { jsbh } }),
      read: ({ data }) => kvInvoiceOpFactory.fplxStrToArr(textOf(data?.fplxdm)),
    })
    if (answer.outcome === 'dropped') return
    choice.state = stateAfter(answer)
    if (answer.outcome === 'done') choice.fplxes = answer.reply
  }

  async function searchSKDevices(merchantid: Code | undefined): Promise<void> {
    const wanted = newestSearch()
    if (!merchantid) return
    choice.state = 'loading'
    const answer = await searchDevices(
      { merchantid, calledBy: 'skph' },
      {
        wanted,
        loading,
        alert: NOTICE,
        words: { refused: returnCode.invoiceConfigPlatformQueryError },
        log: errorLog('申领电子发票岫联平台设备查询失败', scene, { sentAs: 'terminalmanageXml' }),
      },
    )
    if (answer.outcome === 'dropped') return
    choice.state = stateAfter(answer)
    if (answer.outcome !== 'done') return
    choice.devices = answer.reply.map(({ device, devicetype, sblx }) => ({ jsbh: device, devicetype, sblx }))
    if (!choice.devices.length) void showNotice('您的开票设备不存或没有正确设置')
  }

  function load(): Promise<void> {
    queryDetailByIndex('')
    if (type) choice.devices = []
    return searchSKDevices(partnerMerchantId())
  }
  onEnter(load)
  return choice
}

export type DeviceChoice = ReturnType<typeof deviceChoice>
