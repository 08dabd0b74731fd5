import { shallowRef, triggerRef } from 'vue'
import { asList } from '@/services/backend/asList'
import type { OptionalFields } from '@/services/backend/reply'
// Reversals that this phone knows of, and that the original's record may not show yet. They outlive a logout and a restart.
import type { InvoiceRecord } from '@/services/replies/invoices'
import { ownRecord } from '@/session/ownRecord'
import { centsOf } from '@/ui/amounts'
import { textOf } from '@/ui/text'
import { hasStatus, STATUS } from './invoiceRecord'

/** A negative invoice that is saved as a pre-application. It lowers the original's `syfpje` only once it is issued. */
interface SavedReversal {
  serial: string
  /** Code and number of the original. */
  original: string
  amount: string
}

const MOST_KEPT = 100

const stored = shallowRef(ownRecord<{ saved: SavedReversal[]; onSimkey: string[] }>('localReversals'))
const saved = () => asList(stored.value.get().saved)
const onSimkey = () => asList(stored.value.get().onSimkey)

function write(changes: { saved: SavedReversal[] } | { onSimkey: string[] }): void {
  stored.value.set({ ...stored.value.get(), ...changes })
  triggerRef(stored)
}

const originalOf = (code: unknown, number: unknown) => `${textOf(code)} ${textOf(number)}`

/** Remembers the record if it is a negative pre-application. */
export function noteSavedReversal(
  record: OptionalFields<'fpqqlsh yfpdm yfphm je'> & Pick<InvoiceRecord, 'status'>,
): void {
  const { fpqqlsh, yfpdm, yfphm, je } = record
  if (!hasStatus(record, STATUS.preApplied) || centsOf(je) >= 0 || !textOf(yfphm)) return
  const reversal = { serial: textOf(fpqqlsh), original: originalOf(yfpdm, yfphm), amount: textOf(je) }
  write({ saved: [...saved().filter(({ serial }) => serial !== reversal.serial), reversal].slice(-MOST_KEPT) })
}

/** The negative pre-applications for this invoice that its record doesn't list. */
export function savedReversalsOf({ fpdm, fphm, fsfp_ids }: InvoiceRecord): SavedReversal[] {
  const listed = asList(fsfp_ids).map(String)
  return saved().filter(({ original, serial }) => original === originalOf(fpdm, fphm) && !listed.includes(serial))
}

/** The native side tells the back end only later. */
export const noteReversedOnSimkey = ({ fpqqlsh }: InvoiceRecord) =>
  write({ onSimkey: [...onSimkey(), String(fpqqlsh)].slice(-MOST_KEPT) })

/** Reactive. */
export const wasReversedOnSimkey = ({ fpqqlsh }: InvoiceRecord) => onSimkey().includes(String(fpqqlsh))
