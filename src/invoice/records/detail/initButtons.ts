/*
 * Decides which footer buttons the detail of an invoice offers. `initButtons` starts from a
 * default set, runs through the list from `rules` and switches buttons on or off wherever a
 * condition holds. Since the last matching rule wins, the order of that list is part of the logic,
 * and a new rule must be placed with the later ones in mind. The record's status, type and channel
 * decide most cases, while `ButtonContext` adds the user, platform, device and red-letter sheet.
 */
import {
  hasStatus,
  isElectronic,
  isIssued,
  isNegative,
  isRepaired,
  isSimkey,
  STATUS,
} from '@/invoice/stored/invoiceRecord'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { is, type Code } from '@/session/user'

/** The footer's buttons with their captions, in their order. */
export const BUTTONS = {
  PCPrint: '补打发票',
  printSimkeyInvoiceData: '打印小票',
  printCodeInvoice: '补打二维码',
  reprintInvoice: '补打发票',
  cancellationInvoice: '作废发票',
  negativeInvoice: '负数发票',
  reInvoice: '重新开具',
  copyInvoice: '复制开票',
  editInvoice: '编辑',
  continueInvoice: '继续开票',
}
export type ButtonName = keyof typeof BUTTONS
const ALL = Object.keys(BUTTONS) as ButtonName[]

/** What the buttons depend on besides the record. */
export interface ButtonContext {
  /**
   * Unless this is set, special invoices lose the negative button until a red-letter sheet number
   * brings it back.
   */
  isNBGXUser: boolean
  /**
   * Swaps the two print buttons for issued invoices whose `is_apply` is 2: `reprintInvoice` takes
   * the place of `PCPrint`.
   */
  isVaziPlat: boolean
  /** The kind of the stored tax device. */
  sblx?: Code
  /** The red-letter sheet that the screen was opened with. */
  xxdbh?: string | null
}

/**
 * The condition is tested for truthiness, so a rule may end in a plain value such as the sheet
 * number. Empty text or null then means that it doesn't hold.
 */
type Rule = [holds: unknown, turns: 'on' | 'off', ...buttons: ButtonName[]]

/** Self-service invoices and those that weren't issued or are void: they can't be reversed or saved as a card. */
export const isIrreversible = (record: InvoiceRecord) =>
  hasStatus(
    record,
    STATUS.failed,
    STATUS.queryTimedOut,
    STATUS.voided,
    STATUS.selfServiceWaiting,
    STATUS.selfServiceDone,
    STATUS.selfServiceExpired,
  )

/** In this order: a later rule overrides an earlier one. */
function rules(record: InvoiceRecord, { isNBGXUser, isVaziPlat, sblx, xxdbh }: ButtonContext): Rule[] {
  const status = (...codes: string[]) => hasStatus(record, ...codes)
  const isSpecial = is(record.fplxdm, INVOICE_TYPE.special, INVOICE_TYPE.electronicSpecial)
  // The null check is needed because `Number(null)` is 0 and would pass for nothing left to
  // reverse. An undefined value gives NaN and doesn't count as reversed either, while "0.00" does.
  const isReversed = record.syfpje !== null && Number(record.syfpje) === 0
  const isPreApplied = is(record.is_apply, '1') && status(STATUS.preApplied)
  // Excludes the pre-applied status, which has rules of its own, and electronic invoices.
  const isIssuedByPC = is(record.is_apply, '1') && !isPreApplied && record.fplxdm !== INVOICE_TYPE.electronic
  const isPrintedByPC = is(record.is_apply, '2') && isIssued(record)

  // Take an issued special invoice with a sheet number and an ordinary user: `negativeInvoice`
  // goes off, then on, and off again if the invoice is negative or has 0 left. `isIrreversible`
  // also covers finished self-service invoices, so the exception that turns the button back on for
  // them must come later. The rule for invoices under way stands last because it clears
  // everything.
  return [
    // Type and amount
    [isNegative(record), 'off', 'copyInvoice'],
    [!isSpecial && isNegative(record), 'off', 'negativeInvoice'],
    [isSpecial && !isNBGXUser, 'off', 'negativeInvoice'],
    [isSpecial && status(STATUS.issued, STATUS.printed) && xxdbh, 'on', 'negativeInvoice'],
    [isSpecial && status(STATUS.issued, STATUS.printed) && isNegative(record), 'off', 'negativeInvoice'],
    [isIrreversible(record), 'off', 'negativeInvoice'],
    [isReversed, 'off', 'negativeInvoice'],
    [
      isElectronic(record) || status(STATUS.failed, STATUS.queryTimedOut, STATUS.voided),
      'off',
      'reprintInvoice',
      'cancellationInvoice',
    ],
    [!status(STATUS.failed), 'off', 'reInvoice'],
    [status(STATUS.failed) && isNegative(record), 'off', 'reInvoice'],

    // Channel
    [isPreApplied, 'off', 'reprintInvoice', 'cancellationInvoice', 'negativeInvoice', 'reInvoice'],
    [isPreApplied, 'on', 'editInvoice'],
    [isIssuedByPC, 'off', 'reprintInvoice', 'reInvoice'],
    [isIssuedByPC && isIssued(record), 'on', 'cancellationInvoice'],
    [isPrintedByPC, isVaziPlat ? 'off' : 'on', 'PCPrint'],
    [isPrintedByPC, isVaziPlat ? 'on' : 'off', 'reprintInvoice'],
    [true, 'off', isSimkey(record) ? 'copyInvoice' : 'printSimkeyInvoiceData'],

    // Exceptions
    [!status(STATUS.selfServiceWaiting), 'off', 'printCodeInvoice'],
    [status(STATUS.selfServiceDone), 'on', 'negativeInvoice'],
    [is(record.is_apply, '4'), 'off', 'reprintInvoice'],
    [status(STATUS.held, STATUS.approved, STATUS.rejected), 'off', 'negativeInvoice'],
    [status(STATUS.approved), 'on', 'continueInvoice'],
    [record.id === 'TIANJ', 'off', 'reprintInvoice', 'cancellationInvoice'],
    [isRepaired(record) && is(sblx, '0', '1'), is(sblx, '0') ? 'on' : 'off', 'reprintInvoice'],
    [isRepaired(record) && is(sblx, '0', '1'), is(sblx, '0') ? 'off' : 'on', 'PCPrint'],
    [status(STATUS.preApplicationVoided), 'off', 'cancellationInvoice', 'negativeInvoice', 'copyInvoice'],
    [status(STATUS.preApplicationVoided), 'on', 'editInvoice'],
    [status(STATUS.voided), 'off', 'reprintInvoice', 'PCPrint'],
    [status(STATUS.underWay), 'off', ...ALL],
  ]
}

/**
 * These stay hidden unless a rule turns them on. The other buttons are offered unless a rule turns
 * them off.
 */
const OFF_AT_FIRST: ButtonName[] = ['PCPrint', 'editInvoice', 'continueInvoice']

/** The buttons that the detail offers for an invoice. */
export function initButtons(record: InvoiceRecord, setting: ButtonContext): ButtonName[] {
  const on = new Set(ALL.filter((button) => !OFF_AT_FIRST.includes(button)))
  for (const [holds, turns, ...buttons] of rules(record, setting))
    if (holds) buttons.forEach((button) => (turns === 'on' ? on.add(button) : on.delete(button)))
  // Filters `ALL` again instead of listing the set, because a button that was deleted and added
  // back has moved to the end of the set.
  return ALL.filter((button) => on.has(button))
}
