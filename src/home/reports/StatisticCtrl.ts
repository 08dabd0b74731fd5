/*
 * Feeds the statistics screen with payment and invoice tiles for today, this week and this month,
 * for one store or for all of them. Entering, choosing a store and a change of day each start the
 * same request, whose reply lands in `figures`; the tiles are computed from it and show
 * placeholders while it is unset. The chosen store lives in shared state outside the controller,
 * so it outlasts the screen.
 */
import { computed, shallowRef, watch } from 'vue'
import { invoiceListView, transListView } from '@/guards/guardedScreens'
import { noFigure } from '@/homeFigures/statistic'
import { queryStatisticStatus } from '@/merchant/publishedStatus'
import { getStores, storeNameOf, storeOptions } from '@/merchant/stores'
import { phoneFeatures } from '@/platform/configuration'
import type { Period } from '@/reportList/period'
import { ask } from '@/services/ask'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { getMerchantId, isMerchant, unionMerchantId, type Code } from '@/session/user'
import { currentDay } from '@/state/currentDay'
import { statisticSelected } from '@/state/statisticSelected'
import { toDecimal2 } from '@/ui/amounts'
import { onEnter, whileOpen } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'

const ALL_STORES = '所有门店'

/**
 * `field` is the ending of the back end's names: 'week' leads to `trans_week`, `invoice_week` and
 * `invoice_se_week`.
 */
const PERIODS: { period: Period; name: string; field: string }[] = [
  { period: 0, name: '本日', field: 'today' },
  { period: 1, name: '本周', field: 'week' },
  { period: 2, name: '本月', field: 'month' },
]

export interface Tile {
  period: Period
  caption: string
  amount: Code
  tax?: Code
  net?: Code
}

type Figures = Record<string, Code>

const paymentTiles = (figures?: Figures): Tile[] =>
  PERIODS.map(({ period, name, field }) => ({
    period,
    caption: `${name}收款额`,
    amount: textOf(figures?.[`trans_${field}`]) || noFigure(),
  }))

/**
 * The net is the amount less the tax, so 113 with a tax of 13 leaves 100 for `toDecimal2` to
 * format. It needs both: when either one is missing, the net shows the placeholder too.
 */
const invoiceTiles = (figures?: Figures): Tile[] =>
  PERIODS.map(({ period, name, field }) => {
    const amount = textOf(figures?.[`invoice_${field}`])
    const tax = textOf(figures?.[`invoice_se_${field}`])
    return {
      period,
      caption: `${name}开票额`,
      amount: amount || noFigure(),
      tax: tax || noFigure(),
      net: (amount && tax && toDecimal2(Number(amount) - Number(tax))) || noFigure(),
    }
  })

export function StatisticCtrl() {
  /** Unset until the newest request is answered. */
  const figures = shallowRef<Figures>()
  const newest = latest()
  const isOpen = whileOpen()

  async function initStatistic(): Promise<void> {
    const unionStoreId = statisticSelected.value?.unionStoreId
    // Emptied before the request, so that one store's figures never stand under another store's
    // name while the answer is on its way.
    figures.value = undefined
    const request = StatisticReport.statisticPanel({
      merchantid: unionMerchantId(),
      ...(unionStoreId && { unionStoreId }),
    })
    // Each call takes a new mark from `newest`, which makes earlier requests unwanted. A slow
    // answer for the store chosen before can't replace the newer one.
    const answer = await ask(request, { wanted: newest() })
    if (answer.outcome === 'done') figures.value = answer.reply.data
  }

  onEnter(() => {
    // Only fills an unset selection; a store chosen earlier stays chosen.
    statisticSelected.value ??= { storeName: ALL_STORES }
    void getStores(getMerchantId())
    void queryStatisticStatus()
    void initStatistic()
  })
  // After midnight the figures for today belong to yesterday. A closed screen can skip this, as
  // entering loads them anyway.
  watch(currentDay, () => isOpen() && initStatistic())

  return {
    choosesStore: isMerchant(),
    stores: computed(() => [{ value: '', text: ALL_STORES }, ...storeOptions()]),
    areCurrent: computed(() => !!figures.value),
    payments: computed(() => phoneFeatures.posTypeShow && phoneFeatures.intactMode && paymentTiles(figures.value)),
    invoices: computed(() => invoiceTiles(figures.value)),
    selectStore(unionStoreId: Code): void {
      const storeName = storeNameOf(unionStoreId)
      // An id without a known name falls back to all stores. The selection then holds no id, and
      // the request leaves `unionStoreId` out.
      statisticSelected.value = storeName === undefined ? { storeName: ALL_STORES } : { storeName, unionStoreId }
      void initStatistic()
    },
    transListView,
    invoiceListView,
  }
}
