/*
 * Runs the screen stack with a table of made-up screens and follows what it builds, shows and
 * keeps. The screens write their events into a shared list and their latest parameters into a
 * shared record, which the tests compare with the views, the history and the visible layers. Time
 * is fake, so the timers have to run beside each navigation for it to end; openAs and goBack do
 * both. The navigation outlasts a test, so the setup brings it back to the home tab with nothing
 * kept.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, defineComponent, h, type App } from 'vue'
import { onLoadFailure } from '@/ui/loadFailure'
import {
  back,
  go,
  onAfterEnter,
  onEnter,
  onScreenEntered,
  openUrl,
  param,
  reload,
  screen,
  screens,
  startNavigation,
  top,
  views,
  type ScreenName,
} from '@/ui/navigation'
import ScreenStack from '@/ui/navigation/ScreenStack.vue'
import { popups } from '@/ui/popups'

const events: string[] = []
let given: Record<string, unknown> = {}

/** A screen that tells what happens to it. */
const layout = (name: string) =>
  Promise.resolve({
    default: defineComponent({
      props: { id: null, note: null, flag: null },
      setup(props) {
        events.push(`${name} built`)
        onEnter(() => {
          events.push(`${name} enter`)
          // A copy, because props is a live object that may change after the entry.
          given = { ...props }
        })
        onAfterEnter(() => events.push(`${name} after`))
        return () => h('p', name)
      },
    }),
  })

/**
 * The rows differ in what is kept while covered and in how parameters travel: those named in the
 * path become part of the address, the others do not. Three rows fail at different stages: lost
 * while loading, broken while being set up, and failing in its hooks.
 */
const TABLE = {
  'tab.home': screen('/tab/home', () => layout('home'), { tab: true }),
  'tab.kept': screen('/tab/kept', () => layout('kept tab'), { tab: true, keep: true }),
  list: screen('/list', () => layout('list'), { keep: true, params: { note: param<string | number>('standard') } }),
  detail: screen('/detail/:id/:flag', () => layout('detail'), {
    optional: ['id', 'flag'],
    params: { note: param<unknown>() },
  }),
  other: screen('/other', () => layout('other')),
  broken: screen('/broken', async () => ({
    default: defineComponent(() => {
      throw new Error('no such field')
    }),
  })),
  failing: screen('/failing', async () => ({
    default: defineComponent(() => {
      // The first hook throws, and the second must run all the same. The one after the slide
      // rejects instead, which is the other way a hook can fail.
      onEnter(() => JSON.parse('no JSON'))
      onEnter(() => events.push('failing enter'))
      onAfterEnter(() => Promise.reject(new Error('no such field')))
      return () => h('p', 'failing')
    }),
  })),
  level: screen('/level/:id', () => layout('level'), { keep: true }),
  lost: screen('/lost', () => Promise.reject(new Error('no such file'))),
}
/**
 * Adds the table to the type of the known screens, so that go checks names and parameters. The
 * last statement of the file depends on it.
 */
declare module '@/ui/navigation' {
  interface Screens extends Readonly<typeof TABLE> {}
}

let app: App
beforeEach(async () => {
  vi.useFakeTimers()
  app = createApp(ScreenStack)
  app.mount(document.body.appendChild(document.createElement('div')))
  // Empties the address, which may still name the last screen of the test before.
  history.replaceState(null, '', '#')
  await Promise.all([startNavigation(TABLE, 'tab.home'), vi.runAllTimersAsync()])
  // Opening the home tab as the first screen cuts off the old history, and dropKept then removes
  // the screens that were kept. The events are emptied last, so that none of the setup is counted.
  await openAs('tab.home', {}, { first: true })
  screens.dropKept()
  events.length = 0
})
afterEach(() => app.unmount())

/** Opens a screen and lets the slide end. */
async function openAs<Name extends ScreenName>(...args: Parameters<typeof go<Name>>) {
  await Promise.all([go(...args), vi.runAllTimersAsync()])
}
const goBack = (count?: number) => Promise.all([back(count), vi.runAllTimersAsync()])
/**
 * A covered screen may stay in the document with its layer hidden, so the style of the parent
 * decides what counts as shown.
 */
const shown = () =>
  [...document.querySelectorAll<HTMLElement>('.layer > p')]
    .filter((page) => page.parentElement!.style.display !== 'none')
    .map((page) => page.textContent)
const built = () => events.filter((event) => event.endsWith('built'))

test('a covered screen comes back as it was or is built anew, as its row says', async () => {
  await openAs('list')
  await openAs('detail', { id: 1 })
  expect(events.slice(0, 3)).toEqual(['list built', 'list enter', 'list after'])
  await openAs('other')
  // The covered detail has lost its view because its row does not keep it, whereas list still has
  // one.
  expect(views.map((view) => view.visit.name)).toEqual(['list', 'other'])

  events.length = 0
  await goBack()
  expect(events).toEqual(['detail built', 'detail enter', 'detail after'])
  await goBack()
  // The first three events are those of detail. The kept list is not built again, but both of its
  // hooks run at the return.
  expect(events.slice(3)).toEqual(['list enter', 'list after'])
  expect(shown()).toEqual(['list'])
})

test('a screen left by going back is gone, also a kept one, and so is what lay between', async () => {
  await openAs('list')
  await openAs('other')
  await goBack(2)
  expect(screens.current?.name).toBe('tab.home')
  expect(views).toHaveLength(1)
  events.length = 0
  await openAs('list')
  // Being kept holds only for a screen that is covered. This one was left by going back, so it
  // starts anew.
  expect(built()).toEqual(['list built'])
})

test('the home tab is built at each entry, the other tabs are kept', async () => {
  await openAs('tab.kept')
  await openAs('tab.home')
  await openAs('tab.kept')
  // The home tab of the setup is not in the events, so its build here is the second one. The last
  // visit to the kept tab adds nothing.
  expect(built()).toEqual(['kept tab built', 'home built'])
})

test('a screen knows whether it was opened or returned to', async () => {
  await openAs('list')
  expect(screens.ahead).toBeUndefined()
  await openAs('detail', { id: 1 })
  await goBack()
  expect(screens.ahead?.name).toBe('detail')
  expect(screens.behind?.name).toBe('tab.home')
  // Opening a screen after a return drops the one ahead, as in the history of a browser.
  await openAs('other')
  expect(screens.ahead).toBeUndefined()
})

test('the history can be cleared, and a screen opened as its first', async () => {
  await openAs('list')
  await openAs('other')
  screens.clearHistory()
  expect(screens.behind).toBeUndefined()
  // With nothing behind it, going back leaves the open screen where it is.
  await goBack()
  expect(screens.current?.name).toBe('other')

  events.length = 0
  await openAs('list')
  // Clearing the history did not remove the covered list, so opening it again needs no build. Only
  // dropKept below takes away the views that are not open.
  expect(built()).toEqual([])
  await openAs('detail', { id: 2 }, { first: true })
  expect(screens.behind).toBeUndefined()
  screens.dropKept()
  expect(views.map((view) => view.visit.name)).toEqual(['detail'])
})

test('path parameters arrive as text, the others unchanged or with their default', async () => {
  const note = { any: 'record' }
  // The number and the boolean turn into text because they belong to the path; the record does not
  // and stays a record.
  await openAs('detail', { id: 12, flag: true, note })
  expect(given).toEqual({ id: '12', flag: 'true', note })
  await openAs('list', { note: undefined })
  expect(given.note).toBe('standard')
  // Only undefined calls for the default: 0 is a value and must arrive.
  await openAs('list', { note: 0 })
  expect(given.note).toBe(0)
})

// An empty text must stay different from a missing parameter, while null arrives as undefined. The
// slash, the percent sign and the text that looks like a placeholder would change the meaning of
// the path if they were not escaped.
test.each([
  [
    { id: 'a/b c', flag: '' },
    { id: 'a/b c', flag: '' },
  ],
  [{ flag: '-5' }, { id: undefined, flag: '-5' }],
  [
    { id: null, flag: ':flag' },
    { id: undefined, flag: ':flag' },
  ],
  [
    { id: '50%', flag: '发票' },
    { id: '50%', flag: '发票' },
  ],
])('the path parameters %j survive a link', async (params, arrived) => {
  await openAs('detail', params)
  const address = location.hash.slice(1)
  // Another screen has to come between, since the address of the open screen would open nothing.
  await openAs('other')
  await Promise.all([openUrl(address), vi.runAllTimersAsync()])
  expect(given).toMatchObject(arrived)
})

test('an address that fits no screen leads home, and an inner one has the way home behind it', async () => {
  // /detail/1 fits no screen because an optional parameter still needs its place in the path. The
  // last address holds a broken escape, which decodeURIComponent answers with an error.
  for (const address of ['', '/tab', '/nowhere', '/detail/1', '/detail/%E0%A4%A/x']) {
    await openAs('other')
    await Promise.all([openUrl(address), vi.runAllTimersAsync()])
    expect(screens.current?.name).toBe('tab.home')
  }
})

test('a name without a screen, code that cannot be loaded and the open screen itself open nothing', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await openAs('detail', { id: 1 })
  const before = top.value
  await openAs('nowhere' as 'list')
  await openAs('lost')
  // The id was given as 1 before; as path parameters are text, '1' means the same visit and
  // nothing opens. With 2 it is a new visit, and the earlier detail lies behind it.
  await openAs('detail', { id: '1' })
  expect(top.value).toBe(before)
  expect(screens.behind?.name).toBe('tab.home')
  await openAs('detail', { id: 2 })
  expect(screens.behind?.name).toBe('detail')
})

test('of two screens asked for at once the later one opens', async () => {
  await Promise.all([go('list'), go('other'), vi.runAllTimersAsync()])
  expect(shown()).toEqual(['other'])
  // The screen that lost must leave no entry, or going back would lead to it.
  expect(screens.behind?.name).toBe('tab.home')
})

test('reloading builds the screen anew with the same parameters', async () => {
  await openAs('detail', { id: 1, note: 'x' })
  events.length = 0
  await Promise.all([reload(), vi.runAllTimersAsync()])
  expect(built()).toEqual(['detail built'])
  expect(given).toEqual({ id: '1', flag: undefined, note: 'x' })
})

test('every entry is told of, the open screen and returns included', async () => {
  const entered: string[] = []
  onScreenEntered((visit) => entered.push(visit.name))
  await openAs('list')
  await openAs('other')
  await goBack()
  // The home tab was entered before the listener was added, and is still the first it is told of.
  expect(entered).toEqual(['tab.home', 'list', 'other', 'list'])
})

test('a tab stays in sight until the next screen covers it', async () => {
  const opened = go('list')
  // After 100 ms the slide is still under way, so both screens have to be visible.
  await vi.advanceTimersByTimeAsync(100)
  expect(shown()).toEqual(['home', 'list'])
  await Promise.all([opened, vi.runAllTimersAsync()])
  expect(shown()).toEqual(['list'])
})

test('a second go cancels one that is loading, and takes over its wish to be the first', async () => {
  await openAs('list')
  // Not awaited, so that other is still loading when detail is asked for. It is never built, but
  // nothing lies behind detail afterwards, although list was open and detail did not ask to be
  // first.
  void go('other', {}, { first: true })
  await openAs('detail', { id: 1 })
  expect(built()).toEqual(['list built', 'detail built'])
  expect(screens.behind).toBeUndefined()
})

test.each(['lost', 'broken'] as const)('the %s screen is reported, and the user stays where he was', async (name) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const log = vi.fn()
  onLoadFailure(log)
  // The prompts are a shared list, so those left from before are removed to make the comparison
  // below exact.
  popups.length = 0
  await openAs(name)
  expect(log).toHaveBeenCalledExactlyOnceWith(name, expect.any(Error))
  expect(popups.map(({ message }) => message)).toEqual(['页面加载失败，请重试'])
  expect(shown()).toEqual(['home'])
})

test('a hook that throws or rejects is reported, and the navigation ends as usual', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const log = vi.fn()
  onLoadFailure(log)
  await openAs('other')
  await openAs('failing')
  // One entry is for the hook that threw on entering, the other for the one that rejected
  // afterwards.
  expect(log.mock.calls.map(([name]) => name)).toEqual(['failing', 'failing'])
  expect(events).toContain('failing enter')
  expect(views.map((view) => view.visit.name)).toEqual(['failing'])
})

test('thirty covered screens are kept, and the one before them is built anew', async () => {
  // Opens 32 screens, 0 to 31. With 31 on top, the thirty covered ones kept are 1 to 30, so going
  // back 30 steps finds 1 as it was, and one step more has to build 0.
  for (let id = 0; id <= 31; id++) await openAs('level', { id })
  events.length = 0
  await goBack(30)
  expect([given.id, built()]).toEqual(['1', []])
  await goBack()
  expect([given.id, built()]).toEqual(['0', ['level built']])
})

// @ts-expect-error Parameters are typed: a record is no text.
void (() => go('list', { note: {} }))
