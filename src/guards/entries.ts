import { computed, shallowRef, watch } from 'vue'
import { onNewSession, thisSession } from '@/account/session'
import type { Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import type { DeviceInfo } from '@/platform/phone'
import { device } from '@/services/configuration'
import { AppEntrySrv } from '@/services/operations/AppEntrySrv'
import { isDone } from '@/services/RequestSrvData'

/** A home page entry as the back end sends it. */
export interface AppEntry {
  entryId: Code
  name: string
  icon: string
  /** What a tap opens; its first five characters tell how. */
  link: string
  visible: Code
  /** Can't be hidden. */
  isFixed: Code
  /** Left out in simplified mode, whatever its name says. */
  simpleSupport: Code
  pageTitle: string
  channelID: Code
}

export const AppEntryList = shallowRef<AppEntry[]>([])
onNewSession(() => (AppEntryList.value = []))

/** While it is on, hidden entries show as well, and a tap hides or shows an entry instead of opening it. */
export const AppEntryEditMode = shallowRef(false)
export const onClickEditAppEntry = () => void (AppEntryEditMode.value = !AppEntryEditMode.value)
watch(AppEntryList, (entries) => entries.length || (AppEntryEditMode.value = false))

export const isSet = (flag: Code) => String(flag) === '1'
export const shownEntries = computed(() =>
  AppEntryList.value.filter(({ visible }) => AppEntryEditMode.value || isSet(visible)),
)

/** These terminals get entries of their own. */
const NAMED_MODELS = ['N910', 'K9']

export async function getAppEntryList(merchantId: Code | undefined): Promise<void> {
  const same = thisSession()
  const { model = '' } = LocalStore.getObject<DeviceInfo>('deviceInfo')
  const reply = await AppEntrySrv.list({ merchantId, ...(NAMED_MODELS.includes(model) && { model }) })
  if (!same() || !isDone(reply)) return
  const rows: AppEntry[] = reply.rows ?? []
  AppEntryList.value = rows.filter(({ simpleSupport }) => device.intactMode || !isSet(simpleSupport))
}
