import { shallowReactive, type AllowedComponentProps, type Component, type VNodeProps } from 'vue'
import { BackKeyPriority, takeBackKey } from './backKey'
import { reportLoadFailure } from './loadFailure'

/** One row of the table of dialogs: what belongs to no screen and outlives them all. */
export interface DialogRow {
  /** Its name for screen readers. */
  title: string
  load: () => Promise<unknown>
  /** A sheet is as high as its content; the others cover the screen. */
  sheet?: boolean
  /** Whether a tap beside it closes it. */
  closeOnTap?: boolean
  /** Whether the phone's back key closes it, as it does unless told otherwise. */
  closeOnBack?: boolean
}

/** The dialogs by name: the table merges its own in. */
export interface Dialogs {}
export type DialogName = keyof Dialogs & string

type PropsOf<Name extends DialogName> =
  Awaited<ReturnType<Dialogs[Name]['load']>> extends { default: new () => { $props: infer Props } }
    ? Omit<Props, keyof VNodeProps | keyof AllowedComponentProps>
    : never

/** The arguments behind a dialog's name: the props of its layout, which may be left out when none is required. */
export type DialogProps<Name extends DialogName> = keyof PropsOf<Name> extends never
  ? []
  : {} extends PropsOf<Name>
    ? [props?: PropsOf<Name>]
    : [props: PropsOf<Name>]

/** The dialogs that need no props. */
type PlainDialog = { [Name in DialogName]: [] extends DialogProps<Name> ? Name : never }[DialogName]

interface OpenDialog {
  name: string
  row: DialogRow
  component: Component
  open: boolean
  props: object
}

/** A dialog is built when it is first shown, and stays with what was typed into it. */
export const dialogs = shallowReactive<OpenDialog[]>([])
const wanted = new Set<string>()
const releases = new Map<string, () => void>()

let table: Record<string, DialogRow> = {}
export const defineDialogs = (rows: Record<string, DialogRow>) => void (table = rows)

export const showDialog = <Name extends DialogName>(name: Name, ...[props]: DialogProps<Name>): Promise<void> =>
  show(name, props)

async function show(name: DialogName, props: object = {}): Promise<void> {
  const row = table[name]!
  wanted.add(name)
  const loading = row.load() as Promise<{ default: Component }>
  const module = await loading.catch((error) => reportLoadFailure(name, error))
  if (!module || !wanted.has(name)) return
  const dialog = shallowReactive({ name, row, component: module.default, open: true, props })
  const at = dialogs.findIndex((other) => other.name === name)
  if (at < 0) dialogs.push(dialog)
  else Object.assign(dialogs[at]!, { open: true, props })
  releases.get(name)?.()
  releases.set(
    name,
    takeBackKey(BackKeyPriority.dialog, () => row.closeOnBack !== false && hideDialog(name)),
  )
}

export function hideDialog(name: DialogName): void {
  wanted.delete(name)
  releases.get(name)?.()
  releases.delete(name)
  const dialog = dialogs.find((other) => other.name === name)
  if (dialog) dialog.open = false
}

/** Puts the next dialog in the place of the open one. */
function showModal(open: DialogName, next: PlainDialog): void {
  void show(next)
  hideDialog(open)
}

/** The way back: the first dialog is there again, the second goes. @public */
export const hideModal = (first: PlainDialog, second: DialogName) => showModal(second, first)

export const isDialogShown = (name: DialogName) => dialogs.some((dialog) => dialog.name === name && dialog.open)

/** Takes a dialog away, so that it is built anew when it is next shown. */
export function dropDialog(name: DialogName): void {
  hideDialog(name)
  const at = dialogs.findIndex((other) => other.name === name)
  if (at >= 0) dialogs.splice(at, 1)
}

/** Takes every dialog away, with all that it holds. */
export function dropDialogs(): void {
  for (const name of wanted) hideDialog(name as DialogName)
  dialogs.splice(0)
}
