/*
 * Shared steps for the tests of the home screens: starting the app at a fixed time, delivering a
 * push, pressing long, reading an action sheet and going back. They drive the simulated phone and
 * back end and let the app settle, so a test can look at the result straight away.
 */
import { vi } from 'vitest'
import { deliver, PUSHES } from '../../simulator/phone/plugins/JPushMessages.ts'
import { arrivesAt, backend, pass, phone, settled, signedInAs, startApp } from '../world'

export const MESSAGES = '/api/push/send'

/** Starts the app on a Wednesday in the middle of a month, with a clock that only the test moves. */
export async function startAs(login: string, options?: Parameters<typeof startApp>[0], more?: Record<string, unknown>) {
  // The clock must be replaced before the app starts, or its first timers would be real.
  // setImmediate stays real, and months count from 0, so 2 is March.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: new Date(2026, 2, 11, 15, 0) })
  signedInAs(login, more)
  await startApp(options)
}

export async function push(name: string, extras: Record<string, unknown> = {}): Promise<void> {
  const sample = PUSHES.find((it) => it.name === name)!
  // The given extras override those of the sample, so a test states just what differs.
  deliver(phone, { ...sample, extras: { ...sample.extras, ...extras } })
  await settled()
}

export async function longPress(element: Element): Promise<void> {
  element.dispatchEvent(new MouseEvent('mousedown'))
  await pass(700)
  element.dispatchEvent(new MouseEvent('mouseup'))
}

/** The choices of the open action sheet. */
export async function sheet(): Promise<string[] | undefined> {
  await settled()
  const { popups } = await import('@/ui/popups')
  const actions = popups.find(({ open, kind }) => open && kind === 'actions')?.actions
  return actions?.map((action) => (typeof action === 'string' ? action : action.name))
}

/**
 * Messages are read and deleted through the same address, so deletions are told apart by their
 * `apiKey`.
 */
export const deletions = () =>
  backend
    .sentTo(MESSAGES)
    .map(({ fields }) => fields)
    .filter(({ apiKey }) => apiKey === 'deleteMsgByKeys')

export async function goBackTo(name: Parameters<typeof arrivesAt>[0]): Promise<void> {
  void (await import('@/ui/navigation')).back()
  await arrivesAt(name)
  await pass(400)
}
