/*
 * Narrows the goods to those whose name contains the typed text and grows the visible part as the
 * list is scrolled. `rows` computes names, prices and rates for the visible pages alone, so a long
 * list costs little until it is scrolled.
 */
import { computed, ref, watch } from 'vue'
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import { lineName, toPercent } from '@/invoice/form/lineMath'
import { pickerPrice } from './goodsLines'

const PAGE_SIZE = 40
const NEAR_END_PX = 60

/** The goods whose name holds the filter's text, a page at a time. Every opening starts unfiltered. */
export function goodsPickerCtrl(props: { goods: GoodsRecord[]; show: boolean }) {
  const filter = ref('')
  const pages = ref(1)
  const text = computed(() => filter.value.trim())
  const matches = computed(() => props.goods.filter(({ spmc }) => spmc.includes(text.value)))

  watch(text, () => (pages.value = 1))
  watch(
    () => props.show,
    (isOpening) => {
      if (!isOpening) return
      filter.value = ''
      // Set here too, because the watcher on `text` stays silent when the filter was empty
      // already.
      pages.value = 1
    },
  )

  const rows = computed(() =>
    matches.value
      .slice(0, pages.value * PAGE_SIZE)
      .map((goods) => ({ goods, name: lineName(goods), price: pickerPrice(goods), rate: toPercent(goods.sl) })),
  )

  function nextPage({ target }: Event): void {
    const { scrollTop, clientHeight, scrollHeight } = target as Element
    const isNearEnd = scrollTop + clientHeight + NEAR_END_PX >= scrollHeight
    // With 100 matches the pages go 1, 2, 3 and stop there, since 3 × 40 = 120 covers them.
    if (isNearEnd && pages.value * PAGE_SIZE < matches.value.length) pages.value++
  }

  return { filter, text, rows, nextPage }
}
