/*
 * Lets a merchant choose the device that issues the invoices, with the settings for self-service
 * invoicing, and shows an employee the store's device. For a merchant, loading runs the device
 * searches and the stored configuration side by side, and the stored device may then be refined by
 * a query for its details. The selection, the list and the settings are separate state that the
 * form joins through computed values. Each load makes the answers of the one before unwanted, and
 * so does leaving the screen.
 */
import { computed, onUnmounted, reactive, shallowRef } from 'vue'
import { partnerStoreId } from '@/invoiceGateway/configuredDevice'
import { askDeviceDetail } from '@/invoiceGateway/deviceDetail'
import { joinDevices, type FoundDevice } from '@/invoiceGateway/deviceSearch'
import { kvInvoiceOpFactory, typeCodes } from '@/invoiceGateway/invoiceDictionary'
import { returnCode } from '@/invoiceGateway/returnCode'
import {
  isStoredDevice,
  serverDevice,
  storedDevice,
  StoreInvoiceConfigTips,
  type ServerDevice,
} from '@/invoiceGateway/storedDevice'
import { ask, isFailure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { MerchantService } from '@/services/MerchantService'
import {
  getMerchantId,
  getUnionStoreId,
  isEmployee,
  isPartnerPlatform,
  isRiziUser,
  platformMerchantId,
} from '@/session/user'
import { parseFloat } from '@/ui/amounts'
import { passes } from '@/ui/forms/formRules'
import { onEnter } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'
import { configLog, deviceNames, findSelectedDevice, selectionOf, startDeviceSearches, valueToSave } from './deviceList'
import { deviceDetailLog, saveDevice, storeSaved, type SelfServiceSettings } from './saveDevice'
import { typeLines } from './typeNames'

const DEFAULT_SETTINGS: SelfServiceSettings = { auto_invoice_time: '30', auto_invoice_memo: '' }
/**
 * The option for no device. It differs from undefined, which `choice` uses for a selected device
 * that the list lacks.
 */
const NONE = ''

const isOnPhone = ({ jsbh: device, sksbbh }: ServerDevice) => isStoredDevice({ device, sksbbh })

/** A shop may have two counters, each with its device. The invoices go out on this phone's. */
function ownDevice(saved: ServerDevice): ServerDevice {
  // The phone's device replaces the saved one as a whole, with its number renamed to `jsbh`; no
  // field of the saved device is mixed in. Without a device on the phone, or when both are the
  // same, the saved one stands.
  const { device, ...own } = storedDevice()
  return !device || isOnPhone(saved) ? saved : ({ ...own, jsbh: device } as ServerDevice)
}

export function InvoiceConfigCtrl() {
  const devices = shallowRef<FoundDevice[]>([])
  const selected = shallowRef<ServerDevice>()
  /** Only shown: a save sends the selected device's types, also while this is empty. */
  const lines = shallowRef('')
  const loadState = shallowRef<'done' | 'failed'>('done')
  /** What was read or entered. The defaults are only shown until then: they mustn't overwrite unread settings. */
  const knownSettings = shallowRef<Partial<SelfServiceSettings>>({})

  /** Whether every search has succeeded. */
  let isListComplete = false

  const newest = latest()
  // Taking one more mark on leaving makes the outstanding requests unwanted, so a late answer
  // doesn't change the closed form.
  onUnmounted(newest)

  // Requests that run side by side often fail together, with the same text.
  const told = new Set<string>()
  // A text is shown once per load; `load` empties the set, so that a retry that fails again says
  // so again.
  function tell(text: string): void {
    if (!told.has(text)) CommonTools.showPopup(text)
    told.add(text)
  }

  function select(device: ServerDevice | undefined): void {
    selected.value = device
    lines.value = device ? typeLines(device.devicetype, device.fplxes) : ''
  }

  /** For a device whose kind isn't checked against its types. */
  function showAsStored(device: ServerDevice): void {
    selected.value = device
    lines.value = kvInvoiceOpFactory.fplxHtml(device.fplxes)
  }

  // The list grows with each search that succeeds, and one failure doesn't hold back the devices
  // the others found.
  async function searchDevices(wanted: () => boolean): Promise<void> {
    const found: FoundDevice[][] = []
    const searches = startDeviceSearches(wanted)
    await Promise.all(
      searches.map(async (search, at) => {
        const answer = await search
        if (answer.outcome === 'done') {
          // Stored by the search's place and not by arrival. If the third search answers first,
          // its rows wait at index 2 and the joined order stays the same; `reduce` skips the gaps.
          found[at] = answer.reply
          // A search that found no device left an empty array here, which is truthy and so counts
          // as a success.
          isListComplete = searches.every((_, place) => found[place])
          devices.value = joinDevices(found.reduce((all, rows) => all.concat(rows), []))
        } else if (isFailure(answer)) {
          loadState.value = 'failed'
          tell(answer.text)
        }
      }),
    )
    // Said only when at least one search succeeded and none found a device. If all of them failed,
    // their own texts have been shown.
    if (wanted() && found.length && !devices.value.length) tell('您的开票设备不存或没有正确设置')
  }

  async function queryDetail(device: ServerDevice, wanted: () => boolean): Promise<void> {
    const answer = await askDeviceDetail(device.jsbh, device.sblx, {
      // Compares the object itself: once the user picks another device, or none, the details of
      // the former one are no longer wanted.
      wanted: () => wanted() && selected.value === device,
      words: { refused: returnCode.invoiceConfigPlatformQueryError },
      log: deviceDetailLog(device.jsbh),
    })
    if (isFailure(answer)) tell(answer.text)
    if (answer.outcome === 'done' && answer.reply.fplxdm) {
      // The default applies only where the reply has no `nsrsbh` at all; the device then keeps the
      // one it had.
      const { fplxdm, nsrsbh = device.nsrsbh, nsrmc } = answer.reply
      select({ ...device, fplxes: typeCodes(fplxdm), nsrsbh, nsrmc })
    } else if ('reply' in answer) lines.value = ''
  }

  async function queryConfig(wanted: () => boolean): Promise<void> {
    const answer = await ask(MerchantService.queryConfig(platformMerchantId()!, partnerStoreId()), {
      wanted,
      loading: true,
      words: { from: ['msg', 'errmsg'] },
      log: configLog('开票配置获取商户配置信息失败'),
    })
    if (isFailure(answer)) loadState.value = 'failed'
    if (answer.outcome === 'lost') tell(answer.text)
    if (answer.outcome !== 'done') return
    const stored = serverDevice(answer.reply)
    const { auto_invoice_time, auto_invoice_memo } = answer.reply.data ?? {}
    const days = String(parseFloat(auto_invoice_time))
    // The condition reads as "days, or a stored device". Without either, the form starts at '30';
    // an empty value next to a stored device stays empty, and a '45' is kept in both cases.
    knownSettings.value = {
      auto_invoice_time: days || stored?.jsbh ? days : DEFAULT_SETTINGS.auto_invoice_time,
      auto_invoice_memo: auto_invoice_memo ?? '',
    }
    if (!stored?.jsbh) return select(undefined)
    const own = ownDevice(stored)
    const device = { ...own, fplxes: typeCodes(own.fplxes) }
    // For these users the stored types are shown as they are, and no details are queried.
    if (isRiziUser()) return showAsStored(device)
    // Has to come before the query, which gives up unless this very object is selected. It also
    // shows the stored device while the details are on their way.
    select(device)
    await queryDetail(device, wanted)
  }

  async function queryStoreConfig(wanted: () => boolean): Promise<void> {
    // Empties the form first, so that a failed request doesn't leave the device of an earlier load
    // on show.
    select(undefined)
    const answer = await ask(MerchantService.queryConfig(getMerchantId()!, getUnionStoreId()), {
      wanted,
      loading: true,
    })
    if (isFailure(answer)) loadState.value = 'failed'
    if (answer.outcome !== 'done') return
    const stored = serverDevice(answer.reply)
    if (!stored?.jsbh) return StoreInvoiceConfigTips()
    showAsStored({ ...stored, fplxes: typeCodes(stored.fplxes) })
    // An employee has no button to save it with.
    if (!isOnPhone(stored)) storeSaved(answer.reply)
  }

  function load(): void {
    // Comes first: from here on, answers to an earlier load count as unwanted and can't mix with
    // this one.
    const wanted = newest()
    told.clear()
    loadState.value = 'done'
    // An employee gets the store's configuration only. The searches are of use for choosing a
    // device, which an employee can't save.
    if (isEmployee()) return void queryStoreConfig(wanted)
    knownSettings.value = {}
    void searchDevices(wanted)
    void queryConfig(wanted)
  }
  onEnter(load)

  // A device's value is its index in `devices`, so the texts must keep the order of that array.
  const options = computed(() => [
    { text: '请选择', value: NONE },
    ...deviceNames(devices.value).map((text, value) => ({ text, value })),
  ])

  /** The selected device's place in the list; nothing for a stored device that isn't listed. */
  const choice = computed<string | number | undefined>({
    get() {
      const row = findSelectedDevice(selected.value, devices.value)
      // With the second of three devices selected this gives 1. A stored device that isn't listed
      // gives undefined, and no selection gives the "please choose" option.
      return row ? devices.value.indexOf(row) : selected.value ? undefined : NONE
    },
    set(at) {
      // Picking the present option again is ignored. It would otherwise put the plain list row in
      // place of a selection that already carries queried details.
      if (at !== choice.value) select(at === NONE ? undefined : selectionOf(devices.value[Number(at)]!))
    },
  })

  const setting = (name: keyof SelfServiceSettings) =>
    computed({
      // `??` and not `||`, so that a field the user has emptied stays empty and doesn't jump back
      // to its default.
      get: () => knownSettings.value[name] ?? DEFAULT_SETTINGS[name],
      // The object is replaced because a shallow ref doesn't see a change inside it. From then on
      // the setting counts as entered and is part of what a save passes on.
      set: (value) => (knownSettings.value = { ...knownSettings.value, [name]: value }),
    })

  const save = once(async () => {
    if (passes(NOTICE, [selected.value, '请先选择开票设备']))
      await saveDevice(valueToSave(selected.value!, devices.value, isListComplete), knownSettings.value)
  })

  return {
    isReadOnly: isEmployee(),
    hasSelfService: !isEmployee() && !isPartnerPlatform(),
    deviceNumber: computed(() => selected.value?.jsbh ?? ''),
    types: computed(() => lines.value || '(无)'),
    settings: reactive({ days: setting('auto_invoice_time'), memo: setting('auto_invoice_memo') }),
    options,
    choice,
    loadState,
    load,
    save,
  }
}
