import { computed, onMounted, onUnmounted, shallowRef, useTemplateRef, watch, type Ref } from 'vue'
import { top } from '../navigation'

/** Rows are drawn and measured in blocks of this many. */
const BLOCK = 6
/** What is drawn before anything could be measured. */
const FIRST_BLOCKS = 10
const GUESSED_HEIGHT = BLOCK * 66

/** Virtual scrolling for rows of any height: the blocks near the viewport are drawn, the rest is empty space. */
export function rowWindow<Row>(rows: Ref<Row[]>) {
  const heights: number[] = []
  const first = shallowRef(0)
  const end = shallowRef(FIRST_BLOCKS)
  const above = shallowRef(0)
  const below = shallowRef(0)

  const blocks = computed(() => {
    const drawn = []
    for (let index = first.value; index < end.value && index * BLOCK < rows.value.length; index++)
      drawn.push({ index, start: index * BLOCK, rows: rows.value.slice(index * BLOCK, (index + 1) * BLOCK) })
    return drawn
  })

  /** Measures the drawn blocks, the children of `container`, and chooses the ones to draw at this scroll position. */
  function update(scroller: HTMLElement, container: HTMLElement): void {
    const viewport = scroller.clientHeight
    // A covered screen has no layout.
    if (!viewport) return
    for (const block of Array.from(container.children) as HTMLElement[])
      heights[Number(block.dataset.block)] = block.offsetHeight

    const count = Math.ceil(rows.value.length / BLOCK)
    const top = scroller.getBoundingClientRect().top - container.getBoundingClientRect().top
    const tops = [0]
    for (let index = 0; index < count; index++)
      tops.push(tops[index]! + (heights[index] || heights[0] || GUESSED_HEIGHT))
    let from = 0
    while (from < count - 1 && tops[from + 1]! < top - viewport) from++
    let to = from
    while (to < count && tops[to]! < top + 2 * viewport) to++

    first.value = from
    end.value = Math.max(to, from + 1)
    above.value = tops[from]!
    below.value = tops[count]! - tops[Math.min(count, end.value)]!
  }

  /** Resets the measurements when the rows are replaced. */
  function reset(): void {
    // Keeps the number of blocks: drawing more and removing them again slows down a search in memory.
    end.value = rows.value.length ? end.value - first.value : FIRST_BLOCKS
    heights.length = first.value = above.value = below.value = 0
  }

  return { blocks, above, below, update, reset }
}

/** `rowWindow` for a component with the template refs `scroller` and `container`. It calls `layOut` at each scroll. */
export function useRowWindow<Row>(rows: Ref<Row[]>) {
  const { update, ...drawn } = rowWindow(rows)
  const scroller = useTemplateRef<HTMLElement>('scroller')
  const container = useTemplateRef<HTMLElement>('container')
  function layOut(): void {
    if (scroller.value && container.value) update(scroller.value, container.value)
  }

  watch([rows, top], layOut, { flush: 'post' })
  onMounted(() => {
    layOut()
    window.addEventListener('resize', layOut)
  })
  onUnmounted(() => window.removeEventListener('resize', layOut))
  return { ...drawn, scroller, layOut }
}
