import { markRaw, reactive, shallowReactive, watch, type Component } from 'vue'
import { BackKeyPriority, takeBackKey } from '../backKey'

/** An alert, confirm, prompt or action sheet. Several can be open at once. */
export interface Popup {
  id: number
  kind: 'alert' | 'confirm' | 'text' | 'actions' | 'own'
  title: string
  message: string
  ok: string
  cancel: string
  input?: TextQuestion
  actions?: Action[]
  component?: Component
  props?: Record<string, unknown>
  personal?: boolean
  open: boolean
  answer: (value: unknown) => void
}

/** A name alone, or one that warns. */
export type Action = string | { name: string; danger: true }

export interface TextQuestion {
  placeholder?: string
  type?: 'text' | 'password' | 'tel' | 'digit' | 'number'
  value?: string
  maxlength?: number
  /** The keyboard, where `type` shall let every character through. */
  inputmode?: 'decimal' | 'numeric'
  readonly?: boolean
  /** Shown in large digits. */
  isAmount?: boolean
  /** What stays in the field of a typed text. */
  formatter?: (value: string) => string
  /** On iOS the popup moves above the keyboard. */
  lifts?: boolean
  /** A tap beside the popup cancels it. */
  closesOutside?: boolean
  /** What is wrong with a value: while it says something, the popup stays open and shows it. */
  check?: (value: string) => string | undefined
}

export interface Wording {
  title?: string
  ok?: string
  cancel?: string
  /** Concerns only the signed-in account, and goes when it signs out. */
  personal?: boolean
  /** The popup is given up as soon as this no longer holds. It must read reactive state, as `whileOpen()` does. */
  wanted?: () => boolean
}

export const popups = shallowReactive<Popup[]>([])
export const toast = reactive({ text: '', shown: false, place: 'bottom' as 'bottom' | 'middle' })

let lastId = 0

const giveUp = (popup: Popup) => popup.answer(popup.kind === 'confirm' ? false : undefined)

function open<T>(kind: Popup['kind'], message: string, wording: Wording, more: Partial<Popup> = {}): Promise<T> {
  const { title = '温馨提示', ok = '确定', cancel = '取消', personal, wanted } = wording
  return new Promise((resolve) => {
    const popup: Popup = reactive({
      id: ++lastId,
      kind,
      title,
      message,
      ok,
      cancel,
      personal,
      ...more,
      open: true,
      answer(value: unknown) {
        if (!popup.open) return
        popup.open = false
        release()
        stopWatching?.()
        resolve(value as T)
      },
    })
    const release = takeBackKey(kind === 'actions' ? BackKeyPriority.sheet : BackKeyPriority.popup, () => giveUp(popup))
    const stopWatching = wanted && watch(wanted, (holds) => holds || giveUp(popup))
    popups.push(popup)
  })
}

/** Gives up every question that only concerned the account. */
export const dropPersonal = () => popups.filter(({ personal }) => personal).forEach(giveUp)

export const showAlert = (message: string, wording: Wording = {}) => open<void>('alert', message, wording)

/** The title of most alerts about invoices. The others have "温馨提示". */
export const NOTICE = '提示'

export const showNotice = (message: string, wording: Wording = {}) => showAlert(message, { title: NOTICE, ...wording })

export const askConfirm = (message: string, wording: Wording = {}) => open<boolean>('confirm', message, wording)

/** Resolves with the text, or with nothing when the user gives up. */
export const askText = (message: string, input: TextQuestion = {}, wording: Wording = {}) =>
  open<string | undefined>('text', message, wording, { input })

/** Resolves with the chosen action's place in the list, or with nothing. */
export const chooseAction = (actions: Action[], title = '', wording: Wording = {}) =>
  open<number | undefined>('actions', '', { title, ...wording }, { actions })

/**
 * A question with a look of its own. The component gets the popup as a prop beside the given ones, ends it with
 * `popup.answer` and tells when it is `closed`. Resolves with nothing when the user gives up.
 */
export const askWith = <T>(component: Component, props: Record<string, unknown> = {}, wording: Wording = {}) =>
  open<T | undefined>('own', '', wording, { component: markRaw(component), props })

let fading: ReturnType<typeof setTimeout> | undefined

export function showToast(text: string, place: typeof toast.place = 'bottom'): void {
  clearTimeout(fading)
  Object.assign(toast, { text, place, shown: true })
  fading = setTimeout(() => (toast.shown = false), 2000)
}
