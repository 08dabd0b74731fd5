import { vi } from 'vitest'
import { readXml, writeXml } from '@/invoiceGateway/documents/xml'
import { backend, deviceChosen, seen, settled, signedInAs, startApp } from '../../world'

export const PASSBY = '/api/invoice/passby'

/** Accounts by how their device is asked. */
export const IN_JSON = '13800000001'
export const PLATFORM_11 = '13800000021'
export const BY_DOCUMENT = '13800000023'

export function setClock(day: string): void {
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.setSystemTime(new Date(`${day}T09:05:07`))
}

/** Starts the app for an account with its device stored, and forgets the requests of the start. */
export async function startAs(login: string, device: Record<string, unknown> = {}, user = {}): Promise<void> {
  signedInAs(login, { outMerchantId: '1', ...user })
  deviceChosen(login, device)
  await startApp()
  backend.sent.length = 0
}

/** The inputs of the documents of one kind that were sent. */
export const documents = (kind: string): Record<string, string>[] =>
  backend
    .sentTo(PASSBY)
    .map(({ fields }) => readXml(fields.xml).business)
    .filter(({ _id }) => _id === kind)
    .map(({ body }) => body.input)

export const refusal = (returnmsg: string) => ({ returncode: '1', returnmsg })

/** Answers every document with the body that the function gives for its input and kind. */
export const deviceAnswers = (answer: (input: Record<string, string>, kind: string) => object) =>
  backend.answer(PASSBY, ({ xml }: { xml: string }) => {
    const { _id, body } = readXml(xml).business
    return { code: 0, xml: writeXml({ business: { body: { returncode: '0', ...answer(body.input, _id) } } }) }
  })

export const textsOf = (selector: string) => [...document.querySelectorAll(selector)].map((element) => seen(element))

/** Answers the date picker that is opening. */
export async function pickDay(day: string): Promise<void> {
  const { popups } = await import('@/ui/popups')
  const picker = await vi.waitUntil(() => popups.find(({ open, props }) => open && props?.start), 20_000)
  picker.answer(new Date(`${day}T00:00`))
  await settled()
}
