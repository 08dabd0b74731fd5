/*
 * Runs the buyer part of the entry screen, where a buyer can come from a name search, the recent
 * list or a scanned code. Choosing and scanning both pass through take, which ends pending
 * lookups, empties the lists and writes the buyer into the form. Answers may arrive late and out
 * of order, so each kind of lookup has its own counter, and starting or cancelling one makes
 * earlier answers unwanted.
 */
import { computed, onUnmounted, ref, shallowRef } from 'vue'
import { isRoll } from '@/invoice/form/lineMath'
import { buyerTaxId, isElectronic } from '@/invoice/stored/invoiceRecord'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { scan } from '@/platform/scanner'
import { AliLogSrv } from '@/services/AliLogSrv'
import { isFailure, showFailure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { CommonTools } from '@/services/CommonTools'
import { is } from '@/session/user'
import { NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest, once } from '@/ui/waiting'
import type { Entry } from '../entry'
import { changeBuyer, completeBuyer, isSameBuyer, rememberBuyerDetails, type Buyer } from './buyerDetails'

const SEARCH_AFTER_MS = 1000

const buyerOf = (name: unknown, taxId: unknown): Buyer => ({
  ghdwmc: textOf(name),
  ghdwsbh: buyerTaxId({ ghdwsbh: textOf(taxId) }),
})

/** The buyer: typed, searched by name, chosen from the recent ones, or scanned. */
export function buyerCtrl({ form, mode, isShown }: Entry) {
  const enterprises = shallowRef<Buyer[]>([])
  const ghdwInfoArr = shallowRef<Buyer[]>([])
  const showMcList = ref(false)
  // Name matches are offered only while their list is open and a name is typed; otherwise the
  // recent buyers are.
  const offered = computed(() => (showMcList.value && form.ghdwmc ? enterprises.value : ghdwInfoArr.value))

  const [newestSearch, newestRecent, newestBuyer] = [latest(), latest(), latest()]
  const whileShown = (isNewest: () => boolean) => () => isNewest() && isShown()
  let timer: ReturnType<typeof setTimeout> | undefined

  // Clears the waiting timer and also advances the counter, because a search that has already been
  // sent can only be ignored.
  function stopSearch(): void {
    clearTimeout(timer)
    newestSearch()
  }

  // Each call starts the wait anew: calls at 0, 400 and 800 ms lead to one search, at about 1800
  // ms.
  function searchMc(): void {
    stopSearch()
    timer = setTimeout(search, SEARCH_AFTER_MS)
  }

  async function search(): Promise<void> {
    if (!isShown()) return
    showMcList.value = true
    closeGhdwInfo()
    const { ghdwmc } = form
    const answer = await askBackEnd(InvoiceService.queryNameNew, ghdwmc, {
      wanted: whileShown(newestSearch()),
      done: ({ CODE }) => is(CODE, '200'),
      log: { title: '购货单位名称搜索失败', scene: mode.scene, refer: { ghdwmc }, level: 5, only: 'lost' },
    })
    // Only a lost answer is shown to the user. After a refusal the former matches stay in the
    // list.
    if (answer.outcome === 'lost') void showFailure(answer, NOTICE)
    if (answer.outcome === 'done')
      enterprises.value = asList(answer.reply.ENTERPRISES).map((it) => buyerOf(it.ENTNAME, it.CREDITCODE))
  }

  async function openGhdwInfo(): Promise<void> {
    ghdwInfoArr.value = []
    const asked = { unionMerchantId: form.unionMerchantId }
    const answer = await askBackEnd(InvoiceService.invoiceRecentMerchants, asked, { wanted: newestRecent() })
    if (answer.outcome === 'done')
      ghdwInfoArr.value = asList(answer.reply.result).map((it) => buyerOf(it.ghdwmc, it.ghdwsbh))
  }

  function closeGhdwInfo(): void {
    newestRecent()
    ghdwInfoArr.value = []
  }

  /** Returns a function that checks whether the form still has this buyer. */
  function take(buyer: Buyer): () => boolean {
    stopSearch()
    closeGhdwInfo()
    showMcList.value = false
    enterprises.value = []
    changeBuyer(form, buyer)
    // Advancing the counter also discards details still on their way for the buyer chosen before.
    // The returned check fails as well once the name or tax number is edited, so a late address
    // can't land beside a different buyer.
    const isNewest = newestBuyer()
    return whileShown(() => isNewest() && isSameBuyer(form, buyer))
  }

  function select(buyer: Buyer): void {
    const wanted = take(buyer)
    if (!isRoll(form.fplxdm)) void completeBuyer(form, wanted)
  }

  // Returns undefined so that a failed scan gives dwmcScan no text, and it stops there without a
  // second message.
  function scanFailed(description: string): undefined {
    const refer = { sceneEntry: mode.scene }
    void AliLogSrv.logger(2, 5, { title: '购货单位名称解析二维码失败', description, refer })
    CommonTools.showPopup(description)
  }

  const dwmcScan = once(async () => {
    const text = await scan().catch(() => scanFailed('网络请求失败'))
    if (text === undefined || !isShown()) return
    const words = { refused: '解析二维码信息失败' }
    const answer = await askBackEnd(InvoiceService.decodeQrcode, text, { loading: true, wanted: isShown, words })
    if (isFailure(answer)) scanFailed(answer.text)
    if (answer.outcome !== 'done') return
    const card = answer.reply.data ?? {}
    take(buyerOf(card.title, card.tax_no))
    form.ghdwdzdh = textOf(card.addr) + textOf(card.phone)
    form.ghdwyhzh = textOf(card.bank_type) + textOf(card.bank_no)
    // Must come after both fields are set, since it copies them. The next change of buyer then
    // clears them if they are still as scanned.
    rememberBuyerDetails(form)
  })

  const closeMcList = () => void (showMcList.value = false)
  document.addEventListener('click', closeMcList)
  onUnmounted(() => {
    stopSearch()
    document.removeEventListener('click', closeMcList)
  })

  return {
    form,
    offered,
    optional: form.fplxdm === INVOICE_TYPE.special ? '' : '（选填）',
    hasDetails: !isRoll(form.fplxdm),
    hasContact: isElectronic(form),
    searchMc,
    stopSearch,
    openGhdwInfo,
    closeGhdwInfo,
    select,
    dwmcScan,
  }
}
