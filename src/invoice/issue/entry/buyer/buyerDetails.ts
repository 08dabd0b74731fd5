import type { InvoiceForm } from '@/invoice/form/invoiceForm'
// Looks up the buyer's address, bank and contact, and tracks which buyer they belong to.
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { asList } from '@/services/backend/asList'
import { isNingboUser } from '@/session/user'
import { textOf } from '@/ui/text'

export type Buyer = Pick<InvoiceForm, 'ghdwmc' | 'ghdwsbh'>
type Details = Pick<InvoiceForm, 'ghdwdzdh' | 'ghdwyhzh'>

export const isSameBuyer = (a: Buyer, b: Buyer) => a.ghdwmc === b.ghdwmc && a.ghdwsbh === b.ghdwsbh

const filledIn = new WeakMap<InvoiceForm, Buyer & Details>()

/** Notes that the form's address and bank were not typed, and belong to its present buyer. */
export function rememberBuyerDetails(form: InvoiceForm): void {
  const { ghdwmc, ghdwsbh, ghdwdzdh, ghdwyhzh } = form
  filledIn.set(form, { ghdwmc, ghdwsbh, ghdwdzdh, ghdwyhzh })
}

const copiedContacts = new WeakMap<InvoiceForm, Buyer & Pick<InvoiceForm, 'sprsjh'>>()

/** The same for the contact, which no lookup fills in. */
export function rememberCopiedContact(form: InvoiceForm): void {
  const { ghdwmc, ghdwsbh, sprsjh } = form
  copiedContacts.set(form, { ghdwmc, ghdwsbh, sprsjh })
}

/** Takes another buyer, who must never get the address, bank and contact of the one before. What was typed stays. */
export function changeBuyer(form: InvoiceForm, buyer: Buyer): void {
  const before = filledIn.get(form)
  if (before && !isSameBuyer(before, buyer))
    for (const field of ['ghdwdzdh', 'ghdwyhzh'] as const)
      if (form[field].trim() === before[field].trim()) form[field] = ''
  const copied = copiedContacts.get(form)
  if (copied && !isSameBuyer(copied, buyer)) {
    if (form.sprsjh.trim() === copied.sprsjh.trim()) form.sprsjh = ''
    copiedContacts.delete(form)
  }
  Object.assign(form, buyer)
}

const details = (ghdwdzdh?: unknown, ghdwyhzh?: unknown): Details => ({
  ghdwdzdh: textOf(ghdwdzdh),
  ghdwyhzh: textOf(ghdwyhzh),
})

async function searchRecentAccount({ ghdwsbh, unionMerchantId }: InvoiceForm, wanted: () => boolean) {
  if (!ghdwsbh) return undefined
  const answer = await askBackEnd(InvoiceService.invoiceRecentAccount, { ghdwsbh, unionMerchantId }, { wanted })
  if (answer.outcome === 'refused' || answer.outcome === 'dropped') return undefined
  const [first] = answer.outcome === 'done' ? asList(answer.reply.result) : []
  return details(first?.ghdwdzdh, first?.ghdwyhzh)
}

async function searchRecentAccountForNB({ ghdwmc, jsbh }: InvoiceForm, wanted: () => boolean) {
  if (!ghdwmc) return undefined
  const answer = await askDevice(requestXml.FPTTLXXML({ jsbh, gfmc: ghdwmc }), { wanted })
  if (answer.outcome === 'dropped') return undefined
  const [first] = answer.outcome === 'done' ? asList(answer.reply.gfxxs?.gfxx) : []
  return details(first?.gfdzdh, first?.gfyhzh)
}

/** Completes address and bank from earlier invoices; in Ningbo from the tax device. */
export async function completeBuyer(form: InvoiceForm, wanted: () => boolean): Promise<void> {
  const found = await (isNingboUser() ? searchRecentAccountForNB : searchRecentAccount)(form, wanted)
  if (found) rememberBuyerDetails(Object.assign(form, found))
}
