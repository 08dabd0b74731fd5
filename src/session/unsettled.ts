import { DAY_MS } from '@/ui/dates'
import { askConfirm } from '@/ui/popups'
import { isRecord } from '@/ui/values'
import { ownRecord } from './ownRecord'
import { getMerchantId, type Code } from './user'

/** A request that issues or pays, and whose result the user hasn't seen. It holds only what a warning needs. */
export interface Unsettled {
  id: string
  sentAt: number
  /** What the request is for, such as "payment" or "invoice for order 123". */
  subject: string
  amount: string
  buyer?: string
  serial?: string
  /** What else is needed to finish the request once its result is known. Nothing secret. */
  details?: Record<string, string>
}

const stored = ownRecord<{ requests: Unsettled[] }>('unsettledRequests')

export const newUnsettled = (facts: Omit<Unsettled, 'id' | 'sentAt'>): Unsettled => ({
  id: Math.random().toString(36).slice(2),
  sentAt: Date.now(),
  ...facts,
})

/**
 * One merchant's unsettled requests of the last 24 hours. They outlive a logout and a restart. Take this before the
 * request is sent, so that a late response finds its own merchant's, and `add` the request before it goes out.
 */
export function unsettledRequests(owner = getMerchantId()) {
  function all(): Unsettled[] {
    const { requests } = stored.get(owner)
    return Array.isArray(requests) ? requests.filter((it) => isRecord(it) && Date.now() - it.sentAt < DAY_MS) : []
  }
  const write = (requests: Unsettled[]) => (requests.length ? stored.set({ requests }, owner) : stored.remove(owner))

  return {
    about: (subject: string) => all().filter((request) => request.subject === subject),
    add: (...requests: Unsettled[]) => write([...all(), ...requests]),
    /** Does nothing when the request has been removed meanwhile. */
    setSerial: (id: string, serial: string) =>
      write(all().map((request) => (request.id === id ? { ...request, serial } : request))),
    remove: (isSettled: (request: Unsettled) => boolean) => write(all().filter((request) => !isSettled(request))),
  }
}

/**
 * For a request that must not be repeated by mistake: it is stored under `subject` from before it is sent until its
 * result is known, and the next one with this subject asks first.
 */
export function rememberedRequest(subject: string, owner?: Code) {
  const store = unsettledRequests(owner)

  return {
    /** False when the user gives up. The question names the amounts of the requests that are still stored. */
    async maySend(question: (amounts: string) => string): Promise<boolean> {
      const amounts = store.about(subject).map(({ amount }) => amount)
      return !amounts.length || askConfirm(question(amounts.join('、')), { personal: true })
    },

    /**
     * Call it right before the request is sent, and the function that it returns once the result is known: with true
     * after a success, which settles the earlier requests too, with false after a refusal or a cancellation.
     */
    add(amount: string): (hasSucceeded: boolean) => void {
      const request = newUnsettled({ subject, amount })
      store.add(request)
      return (hasSucceeded) =>
        store.remove((other) => (hasSucceeded ? other.subject === subject : other.id === request.id))
    },
  }
}
