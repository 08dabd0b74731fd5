/*
 * Drives the approval screen of one invoice. `record` is the single source: the facts, goods rows
 * and buttons are computed from it, and each request reports back through `show`, which replaces
 * it and thereby renews them all. The record comes in with the screen's parameters and is written
 * back there on every change. Once the invoice is issued on this screen, a button that leads home
 * joins the others.
 */
import { computed, shallowRef, watchEffect } from 'vue'
import { issueHeldInvoice } from '@/invoice/issue/flow/issueRecord'
import { markAsSeen } from '@/invoice/issue/flow/sendings'
import { showWeixinQRcode } from '@/invoice/issue/print/cardCode'
import { isIssued } from '@/invoice/stored/invoiceRecord'
import { reverseInvoice } from '@/invoice/stored/reverseInvoice'
import { goodsHeadings, goodsRow } from '@/invoice/stored/shownRecord'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { spbmObj } from '@/invoiceGateway/spbmObj'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { toDecimal2 } from '@/ui/amounts'
import type { FooterButton } from '@/ui/FooterButtons.vue'
import { go, paramsUpdater } from '@/ui/navigation'
import { reloadOnReturn } from '../reloadOnReturn'
import { actionsFor, heldFacts, heldInvoice, type HeldAction } from './heldInvoice'
import { goInvoiceDetail, invalidInvoice, invoiceOperate } from './heldRequests'

function goHome(): void {
  spbmObj.setter({})
  void go('tab.dash', {}, { first: true })
}

export function uploadAndCheckDetailCtrl(params: { record?: InvoiceRecord }) {
  const record = shallowRef(params.record)
  const updateParams = paramsUpdater<typeof params>()
  // Undefined if the screen was opened without a record; the facts are then missing, and the rows
  // and buttons are empty.
  const item = computed(() => record.value && heldInvoice(record.value))
  /** The invoice was issued on this screen. */
  const showInvoiceSuccessBtu = shallowRef(false)

  /** Fields that the newer record lacks stay, except what was left to reverse before it was issued. */
  function show(newer: InvoiceRecord): void {
    // The remaining amount must come from the newer record or be absent. An old 0 that survived
    // the issue would make `actionsFor` find nothing left and withhold the reversal, whereas a
    // missing amount counts as everything left.
    const { syfpje: _, ...older } = record.value!
    record.value = { ...older, ...newer }
    updateParams({ record: record.value })
  }

  // Runs at once and again after each change of `record`, so a record that comes from a request is
  // marked as well.
  watchEffect(() => record.value && markAsSeen(record.value))

  const whenCurrent = reloadOnReturn(async () => record.value && goInvoiceDetail(record.value, show))

  // Passes on `item` and not `record`, because the issue request needs the fields that
  // `heldInvoice` adds.
  const invoiceIssue = () =>
    issueHeldInvoice(item.value!, (polled) => {
      show(polled)
      showInvoiceSuccessBtu.value = isIssued(polled)
    })

  // The actions read `record` when they are pressed, so they work on the newest one. It can't be
  // missing then, as these buttons are offered only for a record. Only the reversal goes through
  // `whenCurrent`, since it must not start from an outdated remainder.
  const BUTTONS: Record<HeldAction, FooterButton> = {
    reject: { text: '审批驳回', look: 'danger', run: () => invoiceOperate(record.value!, 202, show) },
    approve: { text: '审批通过', look: 'main', run: () => invoiceOperate(record.value!, 201, show) },
    issue: { text: '开票', look: 'main', run: invoiceIssue },
    void: { text: '作废发票', look: 'danger', run: () => invalidInvoice(record.value!, show) },
    reverse: { text: '负数发票', run: () => whenCurrent(() => reverseInvoice(record.value!)) },
  }

  return {
    item,
    facts: computed(() => item.value && heldFacts(item.value)),
    headings: goodsHeadings(),
    rows: computed(() => item.value?.groups.map((line) => goodsRow(line, line.djShow, toDecimal2(line.jeShow))) ?? []),
    buttons: computed((): FooterButton[] => [
      ...(record.value ? actionsFor(record.value) : []).map((action) => BUTTONS[action]),
      ...(showInvoiceSuccessBtu.value ? [{ text: '完成', look: 'main' as const, run: goHome }] : []),
    ]),
    showWeixinBtu: computed(() => showInvoiceSuccessBtu.value && record.value?.fplxdm === INVOICE_TYPE.electronic),
    showWeixinQRcode: () => showWeixinQRcode(record.value!, 'approval'),
  }
}
