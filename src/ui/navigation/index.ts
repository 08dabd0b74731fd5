import { inject, nextTick, onUnmounted, shallowReactive, shallowRef, type Component, type InjectionKey } from 'vue'
import { reportLoadFailure } from '@/ui/loadFailure'
import { delay, latest } from '@/ui/waiting'
import { fillParams, formUrl, matchUrl, type Params } from './address'

/** One row of a page's table of screens. */
export interface Screen<Given = Params> {
  url: string
  load: () => Promise<unknown>
  /** Parameters outside the address, with their defaults. */
  params: Params
  /** Never set: it carries the type of what `go` takes. */
  given?: Given
  /** A kept screen stays as it was while another one covers it; the others are built anew at each entry. */
  keep: boolean
  /** Tabs share the frame with the tab bar, and change without a slide. */
  tab: boolean
}

type PathParam<Url extends string> = Url extends `${string}/:${infer Name}/${infer Rest}`
  ? Name | PathParam<`/${Rest}`>
  : Url extends `${string}/:${infer Name}`
    ? Name
    : never

type PathValue = string | number | boolean

/** Declares a parameter's type in a row of the table: `param<string>()`, or with its default, `param(0)`. */
export const param = <T>(standard?: T) => standard as T

/**
 * `params` declares the parameters outside the address, which may be left out. Those inside it reach the screen as
 * texts, and must be given unless `optional` names them.
 */
export function screen<const Url extends string, Extra extends Params = {}, Optional extends PathParam<Url> = never>(
  url: Url,
  load: () => Promise<unknown>,
  { params, keep = false, tab = false }: { params?: Extra; optional?: Optional[]; keep?: boolean; tab?: boolean } = {},
) {
  type Given = Record<Exclude<PathParam<Url>, Optional>, PathValue> &
    Partial<Record<Optional, PathValue | null> & Extra>
  return { url, load, params: params ?? {}, keep, tab } as Screen<Given>
}

/** The screens that can be opened: each page's table merges its own in, so a wrong name doesn't compile. */
export interface Screens {}
export type ScreenName = keyof Screens & string
type GivenTo<Name extends ScreenName> = NonNullable<Screens[Name]['given']>
export type ScreenParams<Name extends ScreenName> = keyof GivenTo<Name> extends never
  ? Record<string, never>
  : GivenTo<Name>

/** The arguments behind a screen's name: the parameters may be left out only when none is required. */
export type Opening<Name extends ScreenName> =
  {} extends ScreenParams<Name>
    ? [params?: ScreenParams<Name>, options?: { first?: boolean }]
    : [params: ScreenParams<Name>, options?: { first?: boolean }]

type Hook = () => unknown

/** A place in the history. */
export interface Visit {
  name: string
  params: Params
  title: string
}

/** A screen that is built, on top or covered. */
export interface View {
  id: number
  visit: Visit
  row: Screen
  component: Component
  hooks: Record<'enter' | 'afterEnter', Hook[]>
}

export const SLIDE_MS = 300
const MOST_KEPT = 30

// By name, so that it stays the same key when the modules are loaded anew, as tests and hot reloads do.
export const viewKey: InjectionKey<View> = Symbol.for('view')
export const views = shallowReactive<View[]>([])
export const top = shallowRef<View>()
export const motion = shallowRef<'forward' | 'back' | 'none'>('none')

const past = shallowReactive<Visit[]>([])
const ahead = shallowRef<Visit>()
const listeners: ((visit: Visit) => void)[] = []
let entered: Visit | undefined

let table: Record<string, Screen> = {}
let home = ''
let address = ''
/** False where `history.ts` keeps the address bar. */
let usesHash = true
let lastId = 0
const newestRequest = latest()
/** Whether a `go` that is loading, or one that it cancelled, asked to leave no way back. */
let asksFirst = false

/** Where the user is, and what lies behind and ahead. */
export const screens = {
  get current(): Visit | undefined {
    return past[past.length - 1]
  },
  get behind(): Visit | undefined {
    return past[past.length - 2]
  },
  /** From the first to the current one. */
  get all(): readonly Visit[] {
    return past
  },
  /** The screen that the user came back from; none when the current one was opened and not returned to. */
  get ahead(): Visit | undefined {
    return ahead.value
  },
  /** Leaves the current screen as the only one: there's no way back from it. */
  clearHistory(): void {
    past.splice(0, past.length - 1)
    ahead.value = undefined
  },
  /** Takes covered screens out of the history, so that every way back passes over them. */
  passOver(isDone: (visit: Visit) => boolean): void {
    const done = past.slice(0, -1).filter(isDone)
    for (const visit of done) past.splice(past.indexOf(visit), 1)
    drop(views.filter((view) => done.includes(view.visit)))
  },
  dropKept(): void {
    drop(views.filter((view) => view !== top.value))
  },
}

/** Opens the screen of the address bar, or the home screen. */
export async function startNavigation(rows: Record<string, Screen>, homeName: string): Promise<void> {
  table = rows
  home = homeName
  window.addEventListener('hashchange', () => {
    const url = location.hash.slice(1)
    if (url !== address) void openUrl(url)
  })
  // The app's frame shows at once, before the first screen has loaded.
  await new Promise((shown) => requestAnimationFrame(() => setTimeout(shown)))
  await openUrl(location.hash.slice(1))
}

/** Opens a first screen with nothing beneath it, and leaves the address bar alone. */
export async function startStack(rows: Record<string, Screen>, name: string, params: Params): Promise<void> {
  table = rows
  usesHash = false
  await open(name, params)
}

/**
 * Opens a screen. A name without a screen opens nothing, and so does the screen that is open already with the
 * same parameters. `first` leaves no way back.
 *
 * A second `go` cancels one whose code is still loading, and takes over its `first`. Await the one before the other
 * when both shall open.
 */
export async function go<Name extends ScreenName>(name: Name, ...[params, options]: Opening<Name>): Promise<void> {
  await open(name, (params ?? {}) as Params, options?.first)
}

/** `go` for a name that the compiler can't know, such as one out of an address. */
export async function open(name: string, given: Params, first = false): Promise<void> {
  const row = table[name]
  if (!row) return
  const visit: Visit = { name, params: fillParams(row, given), title: '' }
  asksFirst ||= first
  const component = await load(name)
  if (!component) return
  const stays = !!screens.current && same(screens.current, visit)
  if (!stays) {
    past.push(visit)
    ahead.value = undefined
  }
  if (asksFirst) screens.clearHistory()
  asksFirst = false
  const left = top.value
  if (!stays) await show(visit, component, row.tab ? 'none' : 'forward', left && !left.row.keep ? [left] : [])
}

/** Goes back, by one screen unless told otherwise, and never past the first. */
export async function back(count = 1, { slides = true } = {}): Promise<void> {
  const at = Math.max(0, past.length - 1 - count)
  const visit = past[at]
  if (!visit || at === past.length - 1 || asksFirst) return
  const component = await load(visit.name)
  if (!component || past[at] !== visit) return
  ahead.value = screens.current
  const left = past.splice(at + 1)
  await show(
    visit,
    component,
    slides ? 'back' : 'none',
    views.filter((view) => left.includes(view.visit)),
  )
}

/** Builds the current screen anew with the same parameters. */
export async function reload(): Promise<void> {
  const view = top.value
  if (!view) return
  drop([view])
  await show(view.visit, view.component, 'none', [])
}

/** The address is matched against the table; one that fits no screen leads home. */
export async function openUrl(url: string): Promise<void> {
  for (const [name, row] of Object.entries(table)) {
    const params = matchUrl(row.url, url)
    if (!params) continue
    // A page loaded anew on an inner screen still has the home screen to go back to.
    if (!past.length && !row.tab) past.push({ name: home, params: fillParams(table[home]!, {}), title: '' })
    return open(name, params)
  }
  return open(home, {})
}

/** Calls the listener at every entry of a screen, returns included, and at once for the current screen. */
export function onScreenEntered(listener: (visit: Visit) => void): void {
  listeners.push(listener)
  if (entered) listener(entered)
}

// The screen's own events, for its controller. Each comes at every entry, also at a return to a kept screen;
// `onAfterEnter` once the slide has ended.
export const onEnter = (hook: Hook) => listen('enter', hook)
export const onAfterEnter = (hook: Hook) => listen('afterEnter', hook)

/** For a controller: the returned function tells whether its screen is the one on top, and serves as a `wanted`. */
export function whileOpen(): () => boolean {
  const view = inject(viewKey)
  return () => top.value === view
}

/**
 * For a controller: the returned function changes parameters of its visit. A screen that is built anew on a return
 * then gets what it showed last.
 */
export function paramsUpdater<Given extends object>(): (changes: Partial<Given>) => void {
  const { visit } = inject(viewKey)!
  return (changes) => void Object.assign(visit.params, changes)
}

/** Names a screen that has no top bar to do so. */
export const nameScreen = (title: string) => void (inject(viewKey)!.visit.title = title)

function listen(event: keyof View['hooks'], hook: Hook): void {
  const hooks = inject(viewKey)!.hooks[event]
  hooks.push(hook)
  onUnmounted(() => void hooks.splice(hooks.indexOf(hook), 1))
}

/** Lazy-loads the screen; nothing when loading fails or another navigation has started meanwhile. */
async function load(name: string): Promise<Component | undefined> {
  const wanted = newestRequest()
  try {
    const module = await (table[name]!.load() as Promise<{ default: Component }>)
    return wanted() ? module.default : undefined
  } catch (error) {
    if (!wanted()) return undefined
    asksFirst = false
    reportLoadFailure(name, error)
    return undefined
  }
}

async function show(visit: Visit, component: Component, way: 'forward' | 'back' | 'none', left: View[]): Promise<void> {
  const row = table[visit.name]!
  let view = views.find((view) => view.row.keep && !left.includes(view) && same(view.visit, visit))
  if (view) {
    visit.title = view.visit.title
    view.visit = visit
    views.push(...views.splice(views.indexOf(view), 1))
  } else {
    view = { id: ++lastId, visit, row, component, hooks: { enter: [], afterEnter: [] } }
    views.push(view)
  }
  const slides = way !== 'none' && !!top.value
  motion.value = slides ? way : 'none'
  top.value = view
  address = formUrl(row.url, visit.params)
  if (usesHash) window.history.replaceState(null, '', `#${address}`)

  await nextTick()
  fire(view, 'enter')
  entered = visit
  for (const listener of listeners) listener(visit)
  // What slides out is taken away only once it is out of sight.
  if (slides) await delay(SLIDE_MS)
  drop(left.filter((view) => view !== top.value))
  drop(views.filter((view) => view !== top.value).slice(0, -MOST_KEPT))
  if (view === top.value) fire(view, 'afterEnter')
}

/** A hook that throws or rejects is reported, and stops neither the other hooks nor the navigation. */
function fire(view: View, event: keyof View['hooks']): void {
  for (const hook of view.hooks[event])
    new Promise((resolve) => resolve(hook())).catch((error) => reportLoadFailure(view.visit.name, error))
}

function drop(gone: View[]): void {
  for (const view of gone) {
    const at = views.indexOf(view)
    if (at >= 0) views.splice(at, 1)
  }
}

const same = (a: Visit, b: Visit) =>
  a.name === b.name && Object.keys(a.params).every((name) => a.params[name] === b.params[name])
