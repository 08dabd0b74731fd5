import { DAY_MS } from '@/ui/dates'
import { ownRecord } from './ownRecord'
import { getMerchantId } from './user'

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
  const all = () => (stored.get(owner).requests ?? []).filter(({ sentAt }) => Date.now() - sentAt < DAY_MS)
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
