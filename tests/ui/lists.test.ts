/*
 * Mounts single components without the rest of the app and checks how they deal with failures,
 * late answers and quick taps. For the paged list the backend serves slices of an array, so a
 * change of the array plays the part of a change on the server.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import { createApp, h, ref, type App, type VNode } from 'vue'
import { ask } from '@/services/ask'
import { request } from '@/services/backend/RequestSrvData'
import Facts from '@/ui/Facts.vue'
import SettingSwitch from '@/ui/forms/SettingSwitch.vue'
import { askFilter } from '@/ui/lists/filter'
import { pagedList } from '@/ui/lists/pagedList'
import PagedList from '@/ui/lists/PagedList.vue'
import PopupHost from '@/ui/popups/PopupHost.vue'
import QrCode from '@/ui/QrCode.vue'
import { backend, seen, settled, tap } from '../world'

let app: App | undefined
function show(render: () => VNode): void {
  app = createApp({ render })
  app.mount(document.body.appendChild(document.createElement('div')))
}
// Not every test mounts an app, so the variable is cleared lest the same one be unmounted twice.
afterEach(() => (app?.unmount(), (app = undefined)))

describe('a paged list', () => {
  const PATH = '/api/rows'
  function listOf(all: number[], count = () => all.length) {
    // Pages count from 1 and hold three rows: page 2 of [1, 2, 3, 4] is slice(3, 6), which is [4].
    // A page past the end is empty but still a success. Tests call this again to end a failure
    // they set.
    const serve = () =>
      backend.answer(PATH, ({ page }: any) => ({ code: 0, rows: all.slice(page * 3 - 3, page * 3), count: count() }))
    serve()
    const fetch = (page: number) => ask(request<any>(`${location.origin}${PATH}?page=${page}`) as Promise<any>)
    return { list: pagedList<number>(fetch, { size: 3 }), serve }
  }
  const pages = () => backend.sentTo(PATH).map(({ fields }) => Number(fields.page))

  // A true count ends the list without a further request. A count of 99 for three rows promises
  // more, so page 2 is asked for, and its emptiness ends the list.
  test.each([
    ['the count', [1, 2, 3], 3, [1]],
    ['the count', [1, 2, 3, 4], 4, [1, 2]],
    ['an empty page', [1, 2, 3], 99, [1, 2]],
  ])('ends by %s: %j', async (_, all, count, asked) => {
    const { list } = listOf(all, () => count)
    await list.load()
    // Of two calls at once only one may send a request, and once the list has ended none may.
    for (let turn = 0; turn < 3; turn++) await Promise.all([list.loadMore(), list.loadMore()])
    expect([list.rows, pages()]).toEqual([all, asked])
  })

  test('skips no row and repeats none when rows are removed or added meanwhile', async () => {
    const all = [1, 2, 3, 4, 5, 6, 7]
    const { list } = listOf(all)
    await list.load()
    // Row 2 leaves the server and the list, so 4 slides onto the first page. Page 2 now holds 5, 6
    // and 7; going straight to it would skip the 4.
    all.splice(1, 1)
    list.remove(2)
    await list.loadMore()
    // The new first row pushes the others back by one, so page 2 brings the 4 again, which must
    // not appear twice.
    all.unshift(0)
    while (list.hasMore) await list.loadMore()
    expect(list.rows).toEqual([1, 3, 4, 5, 6, 7])
  })

  test('an older response never replaces a newer list', async () => {
    const { list } = listOf([1, 2, 3, 4])
    await list.load()
    let answer = (_reply: unknown) => {}
    backend.answer(PATH, () => new Promise((resolve) => (answer = resolve)))
    const older = list.loadMore()
    // The older request has to reach the backend before the path gets its new answer, or it would
    // be served with that one.
    await settled()
    backend.answer(PATH, { code: 0, rows: [9], count: 1 })
    await list.load()
    answer({ code: 0, rows: [4], count: 4 })
    await older
    expect(list).toMatchObject({ rows: [9], count: 1, hasMore: false })
  })

  test('a failed page looks like one and is asked again; a failed refresh keeps the rows', async () => {
    const { list, serve } = listOf([1, 2, 3, 4])
    show(() => h(PagedList<number>, { list }, { default: ({ row }: any) => `#${row}` }))
    // Each step names an action, the text after its failure and the text after the retry. A failed
    // next page is told below the rows, a failed refresh above them. The refresh that succeeds
    // leaves only the first page.
    const steps = [
      [list.load, '加载失败，点击重试', '#1 #2 #3 加载更多'],
      [list.loadMore, '#1 #2 #3 加载失败，点击重试', '#1 #2 #3 #4'],
      [list.refresh, '加载失败，点击重试 #1 #2 #3 #4', '#1 #2 #3 加载更多'],
    ] as const
    for (const [act, failed, retried] of steps) {
      backend.fail(PATH)
      await act()
      await settled()
      expect(seen()).toBe(failed)
      serve()
      await tap('加载失败，点击重试')
      expect(seen()).toBe(retried)
    }
  })
})

test('facts without a value are left out, or say what stands for it', () => {
  const facts = [
    { label: '金额', value: 0 },
    { label: '备注', value: ' ' },
    { label: '号码', value: null, missing: '---' },
  ]
  show(() => h(Facts, { facts }))
  expect(seen()).toBe('金额 0 号码 ---')
})

test('a switch saves taps only, goes back after a failure, and ends on the last of quick taps', async () => {
  const saved = ref(false)
  let answer = (_isSaved: boolean) => {}
  const save = vi.fn((_on: boolean) => new Promise<boolean>((resolve) => (answer = resolve)))
  const onUpdate = (on: boolean) => (saved.value = on)
  show(() => h(SettingSwitch, { title: '播报', modelValue: saved.value, save, 'onUpdate:modelValue': onUpdate }))
  const isOn = () => document.querySelector('[role=switch]')!.getAttribute('aria-checked') === 'true'
  const answered = (isSaved: boolean) => (answer(isSaved), settled())

  // This change comes from the owner and not from a tap, so there is nothing to save.
  saved.value = true
  await settled()
  expect(save).not.toHaveBeenCalled()
  // The switch turns off before the answer is there, and the answer false turns it on again.
  await tap('播报')
  expect(isOn()).toBe(false)
  await answered(false)
  expect(isOn()).toBe(true)

  await tap('播报')
  await tap('播报')
  await answered(true)
  await answered(true)
  // The first false is the tap that failed; the false and true after it are the two quick ones.
  expect([save.mock.calls.flat(), isOn(), saved.value]).toEqual([[false, false, true], true, true])
})

test('the filter sheet fetches again after a failure, and opens on the last choice without changing it', async () => {
  show(() => h(PopupHost))
  const choices = ['甲', '乙'].map((text, at) => ({ text, value: String(at) }))
  // The single undefined set below is used up first and counts as a failure, so the retry gets
  // these groups.
  const fetchGroups = vi.fn().mockResolvedValue([{ name: 'kind', title: '种类', choices }])
  const last = { kind: '0' }
  const chosen = askFilter(fetchGroups.mockResolvedValueOnce(undefined), last)
  await settled()
  await tap('加载失败，点击重试')
  expect(seen(document.querySelector('[aria-pressed=true]')!)).toBe('甲')
  await tap('乙')
  await tap('确定')
  expect([await chosen, last]).toEqual([{ kind: '1' }, { kind: '0' }])
})

test('a QR code follows its text, keeps its white border, and says when the text is too long', async () => {
  const text = ref('https://a.example/1')
  show(() => h(QrCode, { text: text.value }))
  const squares = () => document.querySelector('.qr-code path')!.getAttribute('d')
  const first = squares()
  // The first square is drawn at 4, 4, which leaves a border of four squares to the left and
  // above.
  expect(first).toMatch(/^M4 4h1/)
  text.value = '发票'
  await settled()
  expect(squares()).not.toBe(first)
  // These 2000 characters are more than the largest QR code can hold.
  text.value = '发票'.repeat(1000)
  await settled()
  expect(seen()).toContain('内容过长，无法生成二维码')
})
