import { accounts } from './accounts.ts'
import { alipay } from './alipay.ts'
import { authorisations } from './authorisations.ts'
import { buyerApplications } from './buyerApplications.ts'
import { cloudLog } from './cloudLog.ts'
import { codes } from './codes.ts'
import { day } from './day.ts'
import { dictionaries } from './dictionaries.ts'
import { entries } from './entries.ts'
import { readFields, type Fields } from './fields.ts'
import { invoiceService } from './invoiceService.ts'
import { legalProducts } from './legalProducts.ts'
import { mall } from './mall/mall.ts'
import { messages } from './messages.ts'
import { codeCards } from './onboarding/codeCards.ts'
import { invoiceLimits } from './onboarding/invoiceLimits.ts'
import { payRegisterLookups } from './onboarding/payment/lookups.ts'
import { payRegister } from './onboarding/payment/payRegister.ts'
import { purchases } from './onboarding/purchases.ts'
import { salesman } from './onboarding/salesman.ts'
import { takeOutService } from './onboarding/takeOutService.ts'
import { deliveries } from './orders/deliveries.ts'
import { orderChanges } from './orders/orderChanges.ts'
import { orders } from './orders/orders.ts'
import { payments } from './payments/payments.ts'
import { simkey } from './payments/simkey.ts'
import { speakers } from './payments/speakers.ts'
import { registration } from './registration.ts'
import { serviceFee } from './serviceFee.ts'
import { serviceStatus } from './serviceStatus.ts'
import { settings } from './settings.ts'
import { openShop } from './shop.ts'
import { staff } from './staff.ts'
import { stores } from './stores.ts'
import type { Answer, Subject } from './subject.ts'
import { support } from './support.ts'
import { taxDevice } from './taxDevice/taxDevice.ts'
import { applicationPhotos } from './taxOfficeRecords.ts'

const SUBJECTS: Subject[] = [
  day,
  stores,
  staff,
  orders,
  orderChanges,
  deliveries,
  authorisations,
  legalProducts,
  mall,
  accounts,
  codes,
  registration,
  messages,
  cloudLog,
  settings,
  payments,
  alipay,
  simkey,
  speakers,
  payRegister,
  payRegisterLookups,
  dictionaries,
  support,
  entries,
  serviceStatus,
  takeOutService,
  purchases,
  codeCards,
  salesman,
  invoiceLimits,
  buyerApplications,
  applicationPhotos,
  serviceFee,
  invoiceService,
  taxDevice,
]

/** A request as it came in. */
export interface Sent {
  method: string
  path: string
  query: string
  body: string
  fields: Fields
}

/**
 * The simulated back end, in memory: one function from a request to a response. Tests override single responses and
 * inspect the requests.
 */
export function createBackend() {
  const shop = openShop()
  const notes: string[] = []
  const listeners = new Set<(note: string) => void>()
  const tell = (note: string) => {
    notes.push(note)
    for (const listener of listeners) listener(note)
  }
  const routes: Record<string, Answer> = Object.assign({}, ...SUBJECTS.map((subject) => subject(shop, tell)))
  const changed = new Map<string, Answer>()
  const gates = new Map<string, Promise<void>>()
  const sent: Sent[] = []

  return {
    shop,
    sent,
    /** The requests that one address got. */
    sentTo: (path: string) => sent.filter((request) => request.path === path),
    knows: (path: string) => path in routes || changed.has(path) || path.startsWith('/api/'),

    /** Overrides the response of one address, with a reply or a function of the request's fields. */
    answer(path: string, reply: unknown): void {
      changed.set(path, typeof reply === 'function' ? (reply as Answer) : () => reply)
    },
    /** Loses the connection at one address, or at all of them. */
    fail(path = '*'): void {
      changed.set(path, () => {
        throw new TypeError('Failed to fetch')
      })
    },
    /** Removes the overrides of `answer` and `fail`. */
    restore: () => changed.clear(),
    /** Delays the responses of one address until the returned function is called. */
    hold(path: string): () => void {
      let release = () => {}
      gates.set(path, new Promise((resolve) => (release = resolve)))
      return () => {
        gates.delete(path)
        release()
      }
    },

    /** Side effects that no response shows, such as sending a code by SMS. */
    notes,
    onNote(listener: (note: string) => void): () => void {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },

    /** Rejects when the connection is lost, as fetch does. */
    async handle(request: Request): Promise<Response> {
      const { pathname: path, search } = new URL(request.url)
      const body = await request.text()
      const fields = readFields(search, body, request.headers.get('Content-Type') ?? '')
      sent.push({ method: request.method, path, query: search.slice(1), body, fields })
      await gates.get(path)
      const answer = changed.get(path) ?? changed.get('*') ?? routes[path]
      if (!answer) return new Response(`Nothing answers at ${path}`, { status: 404 })
      const reply = await answer(fields, request)
      if (reply instanceof Response) return reply
      return typeof reply === 'string' ? new Response(reply) : Response.json(reply)
    },
  }
}

export type Backend = ReturnType<typeof createBackend>
