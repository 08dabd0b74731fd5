import type { ScreenName, ScreenParams } from '@/ui/navigation'
import type { Fields } from '../../../simulator/backend/fields.ts'
import { backend, currentScreen, lost, openScreen, shownIn } from '../../world'
import { device, pass } from '../issue/confirming'

export const LIST = '/api/invoice/listAll'
export const DETAIL = '/api/invoice/detail'
export const DISCARD = '/api/invoice/discard'

/** Opens a screen and waits until its slide has ended. */
export async function open<Name extends ScreenName>(name: Name, params?: ScreenParams<Name>): Promise<void> {
  await openScreen(name, params)
  await pass(400)
}

export async function goBack(): Promise<void> {
  void (await import('@/ui/navigation')).back()
  await pass(1400)
}

export const currentParams = async () => (await currentScreen()).params as Fields

/** The device's newest invoice of this type and status, with changes. */
export const invoice = (fplxdm: string, status: string, changes: Fields = {}): Fields =>
  Object.assign(
    device().invoices.find((it) => it.fplxdm === fplxdm && it.status === status)!,
    changes,
  )

export async function openDetail(record: Fields, params: Fields = {}): Promise<Fields> {
  await open('invoiceDetailsView', { fpqqlsh: record.fpqqlsh, ...params })
  return record
}

export const footer = () => shownIn('.screen > .screen-footer button').join(' ')

/** The back end does what it is asked, and the answer is lost on its way back. */
export function loseAnswer(path: string): void {
  backend.answer(path, async (fields: Fields, { url, method }: Request) => {
    backend.restore()
    const body = method === 'GET' ? undefined : JSON.stringify(fields)
    await backend.handle(new Request(url, { method, body, headers: { 'Content-Type': 'application/json' } }))
    backend.sent.pop()
    lost()
  })
}
