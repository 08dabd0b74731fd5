/*
 * Brings the app to the invoice entry screen for the tests of that screen. start signs in, chooses
 * a device and starts the app, so it has to run before open, which opens an entry and returns the
 * form it holds; goBack leaves the screen again. Timeouts are faked from start on, so wait has to
 * move the clock past each slide.
 */
import { expect, vi } from 'vitest'
import type { EntryOpening } from '@/invoice/form/openEntry'
import { arrivesAt, backend, deviceChosen, pass, signedInAs, startApp } from '../../world'

/** A merchant whose platform sends documents, not JSON. */
export const BY_DOCUMENT = '13800000022'
export const NAME = '购货单位名称：'
export const CONTACT = '请输入手机号或邮箱'

export async function start(login = '13800000001', more: Record<string, unknown> = {}): Promise<void> {
  signedInAs(login, more)
  deviceChosen(login)
  await startApp()
  // Faked only once the app is running, so startApp still has real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
}

/** Lets time pass: a slide is over after 300 ms. */
export const wait = (ms = 300) => pass(ms)

export async function open(
  opening: Partial<EntryOpening> = {},
  state: 'invoiceJuan' | 'invoiceIssued' = 'invoiceJuan',
) {
  const { openEntry } = await import('@/invoice/form/openEntry')
  const { screens } = await import('@/ui/navigation')
  const before = screens.current
  void openEntry({ fplxdm: '026', ...opening }, state)
  await vi.waitFor(() => expect(screens.current).not.toBe(before), { timeout: 20_000, interval: 5 })
  await wait()
  return (await heldForm())!
}

export const heldForm = async () => (await import('@/invoice/form/invoiceForm')).formData1.value

export async function goBack(): Promise<void> {
  const { back, screens } = await import('@/ui/navigation')
  // Read before going back, because behind no longer names this screen afterwards.
  const { name } = screens.behind!
  await wait()
  void back()
  await arrivesAt(name as 'invoiceJuan')
  await wait()
}

export const documents = (kind: string) =>
  backend.sentTo('/api/invoice/passby').filter(({ fields }) => fields.xml.includes(`id="${kind}"`))
