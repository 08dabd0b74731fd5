/*
 * Builds the state and actions of the entry screen around one form, joining the blank invoice, the
 * rates and the goods list. How the form came about decides what start loads: a kept form already
 * has its lines, so its goods are loaded or taken over without filling, while the others go
 * through loadAndFill. Picking and editing both write lines through setLines rather than changing
 * the groups directly.
 */
import { computed, proxyRefs, ref } from 'vue'
import { renewNsrsbh } from '@/account/login/renewServices'
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import { takeFromInvoiceAddGoods } from '@/invoice/config/goods/handOver'
import { isNegativeForm, type InvoiceLine } from '@/invoice/form/invoiceForm'
import { isRoll } from '@/invoice/form/lineMath'
import { isElectronic } from '@/invoice/stored/invoiceRecord'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { getMerchantId, is, seller } from '@/session/user'
import { toDecimal2 } from '@/ui/amounts'
import { go } from '@/ui/navigation'
import { useBlankInvoice } from './blankInvoice'
import { differsFrom } from './checks'
import type { Entry } from './entry'
import { logTrace } from './fills'
import { pickedLine } from './goods/goodsLines'
import { useGoodsList } from './goods/goodsList'
import { goInvoiceDetail } from './handOver'
import { setLines } from './lines/formLines'
import { useRates } from './lines/rates'
import { needsReceiver } from './mode'

/** The screen's state and actions while it has a form. */
export function useDraft(entry: Entry, origin: 'kept' | 'prefilled' | 'empty') {
  const { form, mode } = entry
  const blank = useBlankInvoice(entry)
  const rates = useRates(entry)
  const goods = useGoodsList(entry, rates.getSqsl, origin === 'empty')
  // Assumed open until the back end answers '0', so a failed request doesn't rule out mobile
  // numbers as contacts.
  const isSmsOpen = ref(true)
  const isPicking = ref(false)
  const edited = ref<InvoiceLine>()

  async function postSmsOpenStatus(): Promise<void> {
    const answer = await askBackEnd(InvoiceService.issms, { unionMerchantId: getMerchantId() })
    if (answer.outcome === 'done' && is(answer.reply.data?.sms_on_off, '0')) isSmsOpen.value = false
  }

  const takeNsrsbh = () => void (form.nsrsbh = seller().xsfnsrsbh ?? '')

  async function renewSeller(): Promise<void> {
    // The number at hand is used at once, so the form isn't without it during the renewal, and is
    // read again afterwards.
    takeNsrsbh()
    await renewNsrsbh()
    // The confirmation has made its request from the form already.
    if (entry.isShown()) takeNsrsbh()
  }

  function start(): void {
    void renewSeller()
    const hasNewGoods = takeFromInvoiceAddGoods()
    if (isElectronic(form)) void postSmsOpenStatus()
    if (origin !== 'kept') void goods.loadAndFill()
    else {
      if (isNegativeForm(form)) logTrace(mode, '负数发票formData1', JSON.stringify(form))
      void rates.getSqsl()
      // Goods handed over from the add screen call for a fresh load; otherwise the list already
      // held will do.
      if (hasNewGoods) void goods.load()
      else goods.takeHeld()
    }
    void blank.dqFpxxcx()
  }

  function showGoodsList(): void {
    isPicking.value = true
  }

  function pick(picked: GoodsRecord): void {
    // The picker can still be tapped while it slides away.
    if (isPicking.value) setLines(form, mode, [...form.groups, pickedLine(picked, isNegativeForm(form))])
    isPicking.value = false
  }

  function addGoods(): void {
    isPicking.value = false
    void go('addInvoiceSPBMDetail', { fplxdm: form.fplxdm })
  }

  /** Puts an edited line in the place of the old one; without one, the line is deleted. */
  function replace(old: InvoiceLine, ...lines: InvoiceLine[]): void {
    // Found by identity, so the caller must pass the very line object that is in the form. With
    // lines a, b, c, replacing b by d gives a, d, c, and passing b alone gives a, c. A line no
    // longer in the form changes nothing, but the editor still closes.
    const at = form.groups.indexOf(old)
    if (at >= 0) setLines(form, mode, [...form.groups.slice(0, at), ...lines, ...form.groups.slice(at + 1)])
    edited.value = undefined
  }

  // The total prefers the requested amount, even 0, then the sum of the lines, then kpje. With 100
  // requested and lines worth 99.50, the total still reads 100 and isTotalOff is true; without
  // lines it stays false.
  return proxyRefs({
    entry,
    form,
    mode,
    blank: blank.panel,
    rates,
    goods,
    isSmsOpen,
    isPicking,
    edited,
    hasRemark: !isRoll(form.fplxdm),
    hasReceiver: needsReceiver(mode),
    total: computed(() => toDecimal2(mode.requested ?? (form.hjje || mode.kpje)) || '0.00'),
    tax: computed(() => form.hjse || '0.00'),
    offersRetry: computed(() => goods.isMissing && !form.tzdbh && (origin === 'prefilled' || !form.groups.length)),
    isTotalOff: computed(() => form.groups.length > 0 && differsFrom(mode.requested, form)),
    start,
    showGoodsList,
    pick,
    addGoods,
    replace,
    // Does nothing once the screen is left. The picker's opener is handed along so that the next
    // step can call it.
    next: async () => (entry.isShown() ? goInvoiceDetail(entry, isSmsOpen.value, showGoodsList) : undefined),
  })
}
