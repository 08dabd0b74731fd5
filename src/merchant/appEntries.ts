import { computed, shallowRef } from 'vue'
import { phoneFeatures } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import type { DeviceInfo } from '@/platform/phone'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AppEntrySrv } from '@/services/operations/AppEntrySrv'
import type { AppEntry } from '@/services/replies/merchant'
import { onNewSession } from '@/session/session'
import { getMerchantId, is, type Code } from '@/session/user'
import type { LoadState } from '@/ui/loadState'

const sent = shallowRef<AppEntry[]>([])

export const isFlagSet = (flag: Code) => is(flag, '1')

/** What the back end sent for this device, which may name its model only later. */
export const AppEntryList = computed(() =>
  sent.value.filter(({ simpleSupport }) => phoneFeatures.intactMode || !isFlagSet(simpleSupport)),
)

/** While it is on, hidden entries show as well, and a tap hides or shows an entry instead of opening it. */
export const AppEntryEditMode = shallowRef(false)
export const onClickEditAppEntry = () => void (AppEntryEditMode.value = !AppEntryEditMode.value)

/** `failed` while the list is lost and there is no earlier one. A refusal is an answer as well. */
export const entriesState = shallowRef<LoadState>('idle')

let isLate = false
/** Counts the lists that arrived after a loss. What the start requested beside them was lost too. */
export const lateArrivals = shallowRef(0)

onNewSession(() => {
  sent.value = []
  entriesState.value = 'idle'
  isLate = false
  AppEntryEditMode.value = false
})

export const shownEntries = computed(() =>
  AppEntryList.value.filter(({ visible }) => AppEntryEditMode.value || isFlagSet(visible)),
)

/** The entry that began the editing also ends it: the grid has no other switch. */
export const endsEditing = ({ link }: AppEntry) => AppEntryEditMode.value && link === 'local:onClickEditAppEntry'

/** What a tap does to an entry that is being edited: take it off the page, or put it back. */
export const editMark = ({ isFixed, visible }: AppEntry) =>
  !AppEntryEditMode.value || isFlagSet(isFixed) ? undefined : isFlagSet(visible) ? '−' : '+'

/** These terminals get entries of their own. */
const NAMED_MODELS = ['N910', 'K9']

export async function getAppEntryList(merchantId: Code | undefined): Promise<void> {
  const { model = '' } = LocalStore.getObject<DeviceInfo>('deviceInfo')
  const answer = await ask(AppEntrySrv.list({ merchantId, ...(NAMED_MODELS.includes(model) && { model }) }))
  if (answer.outcome === 'dropped') return
  const isLost = answer.outcome === 'lost' && !sent.value.length
  entriesState.value = isLost ? 'failed' : 'done'
  isLate ||= isLost
  if (answer.outcome !== 'done') return
  sent.value = asList(answer.reply.rows)
  if (isLate) lateArrivals.value++
  isLate = false
}

export function fetchLostEntries(): void {
  if (entriesState.value === 'failed') void getAppEntryList(getMerchantId())
}
