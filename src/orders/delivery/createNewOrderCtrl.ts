/*
 * Takes a delivery order from the form through saving, a freight quote and placing. `copy` carries
 * the order's number and the change count of its last save between these steps. A successful save
 * sets `deliveryNoIsSet`, which locks the form, and starts the quote; `updateDeliveryOrder` clears
 * it again for another save. Placing sends the number alone, so the back end uses what was saved
 * last.
 */
import { computed, reactive, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { required } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { toDecimal2 } from '@/ui/amounts'
import { readDateTime } from '@/ui/dates'
import { passes } from '@/ui/forms/formRules'
import { whileOpen } from '@/ui/navigation'
import { askWith, showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest, once } from '@/ui/waiting'
import { changeCount, changeDelivery, isChanging, isDeliveryOutdated, placeDelivery } from './deliveryChanges'
import { deliveryFormOf, judgeData, pickupText, requestOf } from './deliveryForm'
import type { ListedDelivery } from './deliveryOrder'
import PickupTimePopup from './templates/PickupTimePopup.vue'

const LOADING = '载入中...'
const NO_FREIGHT = { fee: '0.0元', distance: '(0.0公里)' }

export function createNewOrderCtrl({ expressInfo }: { expressInfo?: ListedDelivery }) {
  const form = reactive(deliveryFormOf(expressInfo))
  /** The order at the back end that this screen changes. It has no number before the first save. */
  const copy = shallowRef({ deliveryNo: textOf(expressInfo?.deliveryNo), readAt: expressInfo?.readAt })
  const deliveryNoIsSet = shallowRef(false)
  // `NO_FREIGHT` is also the mark of a quote that hasn't arrived: `isQuoting` compares by
  // identity. A `ref` would wrap the object in a proxy and the comparison would fail, hence the
  // `shallowRef`.
  const freight = shallowRef<typeof NO_FREIGHT | 'failed'>(NO_FREIGHT)
  const newestQuote = latest()
  const isOpen = whileOpen()

  async function deliveryFreight(): Promise<void> {
    const isNewest = newestQuote()
    freight.value = NO_FREIGHT
    const answer = await ask(EventReport.getDeliveryFreight({ deliveryNo: copy.value.deliveryNo }), {
      alert: true,
      wanted: () => isNewest() && isOpen(),
      // The distance is divided by 1000 to give 公里, so 2500 becomes 2.5. One that yields no number
      // text is shown as '-', but a missing fee makes the whole answer count as lost.
      read: ({ result }) => ({
        fee: `${required(textOf(result?.fee?.fee))}元`,
        distance: `(${toDecimal2(Number(result?.fee?.distance) / 1000) || '-'}公里)`,
      }),
    })
    // A dropped answer writes nothing, so an older quote can't replace a newer one.
    if (answer.outcome !== 'dropped') freight.value = answer.outcome === 'done' ? answer.reply : 'failed'
  }

  const editDeliveryOrder = once(async () => {
    if (!passes(...judgeData(form))) return
    const { deliveryNo } = copy.value
    const answer = await changeDelivery(copy.value, () => EventReport.editDelivery(requestOf(form, deliveryNo)), {
      loading: LOADING,
      // If the answer names no number, the one that was sent stays. A first save has none to fall
      // back on and then counts as lost.
      read: ({ result }) => required(textOf(result?.deliveryNo) || deliveryNo),
    })
    // Saving the same order again does no harm, so this screen goes on after a lost response too.
    if (answer.outcome === 'lost') copy.value = { deliveryNo, readAt: changeCount() }
    if (answer.outcome !== 'done' || !isOpen()) return
    // `changeDelivery` has just counted this save as the order's last change. With `readAt` still
    // at 3 and that change numbered 4, the copy would be outdated and could no longer be placed;
    // the current count makes it fresh.
    copy.value = { deliveryNo: answer.reply, readAt: changeCount() }
    deliveryNoIsSet.value = true
    void showNotice('创建成功')
    void deliveryFreight()
  })

  const isReadonly = computed(() => deliveryNoIsSet.value || isDeliveryOutdated(copy.value))

  return {
    form,
    deliveryNoIsSet,
    isReadonly,
    isOutdated: computed(() => isDeliveryOutdated(copy.value)),
    isChanging: computed(() => isChanging(copy.value)),
    freight,
    isQuoting: computed(() => freight.value === NO_FREIGHT),
    deliveryFreight,
    editDeliveryOrder,
    updateDeliveryOrder(): void {
      // Called only to make a running quote unwanted, since the order is about to change.
      newestQuote()
      deliveryNoIsSet.value = false
    },
    createDeliveryOrder: () => placeDelivery(copy.value, LOADING),
    choosePickupTime: once(async () => {
      if (isReadonly.value) return
      // The popup starts from the time in the form, or from now if that can't be read.
      const start = readDateTime(form.delayPublishTime) ?? new Date()
      const time = await askWith<Date>(PickupTimePopup, { start }, { personal: true, wanted: isOpen })
      if (time) form.delayPublishTime = pickupText(time)
    }),
  }
}
