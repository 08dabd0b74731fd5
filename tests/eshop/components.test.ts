/*
 * Mounts single mall components on a bare page and checks the text they draw and the events they
 * raise.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, type VNode } from 'vue'
import Listview from '@/eshop/components/listview.vue'
import Listcell from '@/eshop/include/listcell.vue'
import Panel from '@/eshop/include/panel.vue'
import { seen, tap } from '../world'

function show(content: () => VNode): void {
  document.body.innerHTML = '<div id="root"></div>'
  createApp(content).mount('#root')
}

test('the slot list shows the rows that it knows, in the given order', () => {
  // Every plain object inherits a toString, so this type would be found by a careless lookup.
  const slots = { banner: () => 'B', goods: () => h(Panel, { title: 'T', type: 'toString' }, () => 'G') }
  // "Banner" differs from its slot in case and "searchbar" has no slot, so neither draws anything.
  show(() => h(Listview, { uiList: ['goods', 'Banner', 'searchbar', 'banner'] }, slots))
  expect(seen()).toBe('T G B')
})

test("a tap on a list cell's right icon isn't a tap on the row", async () => {
  const [onOnClickItem, onOnClickInfo] = [vi.fn(), vi.fn()]
  show(() => h(Listcell, { text: '运费', rightSrc: 'info-o', canClickRight: '1', onOnClickItem, onOnClickInfo }))
  await tap('详情')
  expect([onOnClickItem.mock.calls.length, onOnClickInfo.mock.calls.length]).toEqual([0, 1])
})
