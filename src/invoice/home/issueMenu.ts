/*
 * Builds the issue section of the invoice home and the actions behind its entries. issueMenu
 * derives each entry's visibility from the device record, the device kind and the session's user.
 * Entries for an invoice type end in goInvoice, which passes the sale and the kind on to the form
 * once the device configuration check has passed. The SIM-key entry asks mayInvoice instead and
 * then issues without a form.
 */
import {
  BOX,
  canInvoiceFplx,
  CLOUD_PRINTER,
  hideInvoiceFplx,
  isIssuable,
  type StoredDevice,
} from '@/invoice/device/issuableTypes'
import { checkInvoiceConfig, PRE_APPLICATION } from '@/invoice/device/prompts'
import { openEntry, type EntryOpening } from '@/invoice/form/openEntry'
import { isSimkeyUser } from '@/invoice/simkey/simkey'
import { simkeyInvoice } from '@/invoice/simkey/simkeyInvoice'
import { mayInvoice } from '@/invoice/stored/saleBalance'
import { REFINED_OIL, INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isApply } from '@/invoiceGateway/storedDevice'
import { isCpyUser, isMerchant, isRiziUser, type Code } from '@/session/user'
import { go } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { menuEntry, type MenuEntry } from './menuEntry'

/** What the invoice home was opened for: a payment, or a self-service invoice to convert. */
export interface InvoiceSource {
  /** The amount to invoice. */
  item?: Code
  order_no?: string
  order_type?: Code
  invoiceDetailInfo?: object | ''
}

/** On the SIM-key device, which has no form. */
const invoiceOnSimkey = once(async ({ item, order_no, order_type }: InvoiceSource) => {
  if (await mayInvoice({ order_no, order_type, je: item }, true)) await simkeyInvoice({ item, order_no })
})

type Kind = Pick<EntryOpening, 'fplxdm' | 'isCodeInvoice' | 'tspz'>

function goInvoice(sale: InvoiceSource, kind: Kind, state?: 'invoiceIssued'): void {
  const { item, order_no, order_type, invoiceDetailInfo } = sale
  // The default tspz stands before the spread, so a kind that brings its own wins: refined oil
  // sends REFINED_OIL, the plain entries send '00'. A kind with tspz explicitly undefined would
  // overwrite the default too. An amount of 0 stays 0; only a missing one becomes an empty string.
  if (checkInvoiceConfig())
    void openEntry({ tspz: '00', ...kind, kpje: item ?? '', order_no, order_type, invoiceDetailInfo }, state)
}

const goInvoiceIssued = (sale: InvoiceSource, kind: Kind) => goInvoice(sale, kind, 'invoiceIssued')

/**
 * One type that isn't hidden is enough. For a SIM-key user the device record isn't looked at.
 */
export const hasIssueTitle = (config: StoredDevice) =>
  isSimkeyUser() ||
  [INVOICE_TYPE.electronic, INVOICE_TYPE.roll, INVOICE_TYPE.ordinary, INVOICE_TYPE.special].some(
    (fplx) => !hideInvoiceFplx(config, fplx),
  )

/** The section "发票开具" of a merchant or an employee. */
export function issueMenu(config: StoredDevice, sale: InvoiceSource): MenuEntry[] {
  const open = (fplxdm: string, isCodeInvoice?: true) => () => goInvoice(sale, { fplxdm, isCodeInvoice })
  // The two rules are separate: an entry can be listed and still ignore taps because isIssuable
  // rejects its type.
  const listed = (fplx: string) => ({ visible: !hideInvoiceFplx(config, fplx), usable: isIssuable(config, fplx) })
  const suffix = isApply() ? PRE_APPLICATION : ''
  // No usable rule is given, so the default of menuEntry applies and an entry that is shown can
  // also be tapped.
  const onBox = (label: string, icon: string, fplx: string) =>
    menuEntry(label + suffix, icon, open(fplx), { visible: canInvoiceFplx(config, BOX, fplx) })

  const merchant = isMerchant()
  // This one result also serves the self-service, refined-oil and review entries, so a change to
  // the rule for electronic invoices moves them all.
  const electronic = listed(INVOICE_TYPE.electronic)
  const refinedOil = () =>
    goInvoiceIssued(sale, { fplxdm: INVOICE_TYPE.electronic, isCodeInvoice: false, tspz: REFINED_OIL })

  // The array order is the order on screen. '电子专票' stands in two places under opposite conditions:
  // second for a merchant, by the listed rule, and after the flat-sheet entries for an employee,
  // by the BOX rule. Keep the conditions opposite, or it appears twice.
  return [
    menuEntry(merchant ? '电子普票' : '电子发票', 'bill-o', open(INVOICE_TYPE.electronic), electronic),
    ...(merchant
      ? [
          menuEntry(
            '电子专票',
            'balance-list-o',
            open(INVOICE_TYPE.electronicSpecial),
            listed(INVOICE_TYPE.electronicSpecial),
          ),
        ]
      : []),
    menuEntry('自助开票', 'qr', open(INVOICE_TYPE.electronic, true), { ...electronic, greyed: !electronic.usable }),
    menuEntry(`卷式发票${suffix}`, 'label-o', open(INVOICE_TYPE.roll), {
      visible: canInvoiceFplx(config, CLOUD_PRINTER, INVOICE_TYPE.roll) && !(merchant && isRiziUser()),
    }),
    onBox('平推普票', 'description-o', INVOICE_TYPE.ordinary),
    onBox('平推专票', 'orders-o', INVOICE_TYPE.special),
    ...(merchant ? [] : [onBox('电子专票', 'balance-list-o', INVOICE_TYPE.electronicSpecial)]),
    menuEntry('SIMKEY开票', 'idcard', () => invoiceOnSimkey(sale), { visible: isSimkeyUser() }),
    menuEntry('成品油电子普票', 'fire-o', refinedOil, { visible: isCpyUser() && electronic.visible }),
    menuEntry('发票审核', 'todo-list-o', () => go('invoiceApplyReview'), electronic),
  ]
}
