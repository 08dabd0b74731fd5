/*
 * Drives the invoice detail screen: it turns the shown record into facts, goods rows and footer
 * buttons, and ties each button to its action. `shownInvoice` supplies the shared `item`, and the
 * computed values follow it, so an action updates the screen by passing a new record to `show`.
 * After a void on this screen, `beforeVoid` keeps the earlier record, and the buttons are worked
 * out from that one. Sending the electronic invoice again comes from `resend`, which watches the
 * same `item`.
 */
import { computed, shallowRef } from 'vue'
import { shownLine } from '@/invoice/form/lineMath'
import { openEntry, type EntryOpening } from '@/invoice/form/openEntry'
import { showWeixinQRcode } from '@/invoice/issue/print/cardCode'
import { handleReprintCodeInvoice } from '@/invoice/issue/print/reprintTicket'
import { printSimkeyInvoiceData } from '@/invoice/issue/print/simkeyTicket'
import { showPCPrint } from '@/invoice/issue/print/terminalPrint'
import { asVoided, hasStatus, linesOf, readLines, STATUS, withLinesAsText } from '@/invoice/stored/invoiceRecord'
import { wasReversedOnSimkey } from '@/invoice/stored/localReversals'
import { kindOf, openHeldInvoice } from '@/invoice/stored/openInvoice'
import { isBeingReversed } from '@/invoice/stored/reverseInvoice'
import { saleOfCopy } from '@/invoice/stored/saleBalance'
import { goodsHeadings, goodsRow } from '@/invoice/stored/shownRecord'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { is, isNBGXUser, isVaziPlat } from '@/session/user'
import type { FooterButton } from '@/ui/FooterButtons.vue'
import { whileOpen } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { detailFacts } from './detailFacts'
import { getEleInvoiceUrl } from './eInvoiceLink'
import { BUTTONS, initButtons, type ButtonName } from './initButtons'
import { minusInvoice } from './minusInvoice'
import { obsoleteInvoice } from './obsoleteInvoice'
import { patchInvoice } from './patchInvoice'
import { reInvocie } from './reissue'
import { isShowEinvoice, resend } from './resend'
import type { DetailParams } from './scene'
import { shownInvoice } from './shownInvoice'

/**
 * Needed because the buttons are still judged by the record from before the void, which would go
 * on offering these.
 */
const GONE_WHEN_VOIDED: ButtonName[] = ['PCPrint', 'reprintInvoice', 'cancellationInvoice', 'negativeInvoice']
const LOOKS: Partial<Record<ButtonName, FooterButton['look']>> = {
  cancellationInvoice: 'danger',
  reInvoice: 'main',
  editInvoice: 'main',
  continueInvoice: 'main',
}

/**
 * `mode` is spread last, so its values win over those from `kindOf`.
 */
const openCopy = (record: InvoiceRecord, mode: Partial<EntryOpening>) =>
  openEntry({ ...kindOf(record), copyInvoiceInfo: withLinesAsText(record), ...mode })

const isSelfService = (record: InvoiceRecord) => hasStatus(record, STATUS.selfServiceWaiting, STATUS.selfServiceDone)

export function invoiceDetailsViewCtrl(params: DetailParams) {
  const { item, state, CodeUrl, hidesCardLink, show, initInvoiceDetail, refresh, whenCurrent } = shownInvoice(params)
  const isOpen = whileOpen()
  /** The invoice as it was before it was voided on this screen. Its other buttons stay. */
  const beforeVoid = shallowRef<InvoiceRecord>()

  // The shown values are spread over the raw line and replace fields of the same name. Without a
  // record the list is empty.
  const groups = computed(() => {
    const record = item.value
    return record ? linesOf(record).map((line) => ({ ...line, ...shownLine(line, record.fplxdm) })) : []
  })

  // The record must be kept before `show` gets the voided copy, or the buttons would be worked out
  // from the void invoice.
  function onVoided(): void {
    beforeVoid.value = item.value
    show(asVoided(item.value!))
  }

  // The record passed in is the one the buttons were built from, which after a void is the earlier
  // one. Actions that depend on the present state read `item.value` instead.
  const actions: Record<ButtonName, (record: InvoiceRecord) => unknown> = {
    PCPrint: (record) => showPCPrint(record, 'detail'),
    printSimkeyInvoiceData,
    printCodeInvoice: (record) => handleReprintCodeInvoice(record, groups.value),
    // Changes just the status text and builds on the current item, so other changes made to it
    // since then are kept.
    reprintInvoice: (record) => patchInvoice(record, () => show({ ...item.value!, statusstr: '开具成功' })),
    cancellationInvoice: (record) => obsoleteInvoice(record, { onVoided, refresh }),
    // `item.value` is read inside the callback, so it is the record at the time of running and not
    // at the time the button was built. A missing sheet number becomes empty text.
    negativeInvoice: () => whenCurrent(() => minusInvoice(item.value!, params.xxdbh ?? '')),
    reInvoice: (record) => reInvocie(record, show),
    copyInvoice: once(async (record) => {
      // The invoice may have been voided on this screen.
      const sale = await saleOfCopy(item.value!)
      // The user may have left the screen while the sale was being worked out, and opening the
      // copy then would pull them away from another screen. Spreading `false` adds nothing, so
      // other invoices get no `isCodeInvoice`.
      if (sale && isOpen()) await openCopy(record, { ...sale, ...(isSelfService(record) && { isCodeInvoice: true }) })
    }),
    editInvoice: (record) => openCopy(record, { isEditInvoice: true }),
    continueInvoice: ({ fpqqlsh }) => openHeldInvoice(fpqqlsh),
  }

  const buttons = computed((): FooterButton[] => {
    const record = beforeVoid.value ?? item.value
    // Whatever is done with an invoice needs its goods lines.
    if (!record || !readLines(record)) return []
    const setting = {
      isNBGXUser: isNBGXUser(),
      isVaziPlat: isVaziPlat(),
      sblx: storedDevice().sblx,
      xxdbh: params.xxdbh,
    }
    // The rules come first, and then two filters that can just take buttons away: those pointless
    // after a void, and the negative button of an invoice already reversed on the simkey. One that
    // is still being reversed keeps its button, but blocked.
    return initButtons(record, setting)
      .filter((name) => !(beforeVoid.value && GONE_WHEN_VOIDED.includes(name)))
      .filter((name) => !(name === 'negativeInvoice' && wasReversedOnSimkey(record)))
      .map((name) => ({
        text: BUTTONS[name],
        look: LOOKS[name],
        isBlocked: name === 'negativeInvoice' && isBeingReversed(record),
        run: () => actions[name](record),
      }))
  })

  // In `rows`, `hsdj` and `hsje` take precedence, and an empty or zero one falls back to `djShow`
  // or `jeShow`.
  return {
    item,
    state,
    initInvoiceDetail,
    facts: computed(() => item.value && detailFacts(item.value)),
    headings: computed(() => goodsHeadings(item.value?.fplxdm === INVOICE_TYPE.electronic ? '金额' : undefined)),
    rows: computed(() =>
      groups.value.map((line) => goodsRow(line, line.hsdj || line.djShow, line.hsje || line.jeShow)),
    ),
    buttons,
    CodeUrl,
    hasEinvoice: computed(() => !!item.value && isShowEinvoice(item.value)),
    ...resend(params, item),
    // Calls the imported function of the same name, not itself. It relies on a loaded invoice, as
    // does `showWeixinQRcode` below.
    getEleInvoiceUrl: () => getEleInvoiceUrl(item.value!),
    hasCardLink: computed(
      () => item.value?.fplxdm === INVOICE_TYPE.electronic && is(item.value.kplx, '0') && !hidesCardLink.value,
    ),
    showWeixinQRcode: () => showWeixinQRcode(item.value!, 'detail'),
  }
}
