/*
 * Drives the form for a tax device's scan-to-invoice record. On entry the record is read from the
 * device; a refusal opens an empty one for editing instead. Choosing goods fills in code, name and
 * rate, and saving goes to the back end, whose reply brings the code for the link. The record, the
 * editing flag and the offered rates are shared state, from which the facts, link and options are
 * computed.
 */
import { computed, ref, shallowRef } from 'vue'
import { askGoods, type GoodsRecord } from '@/invoice/config/goods/goods'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { getMerchantQyxz, is3to1, knowsReducedRate } from '@/merchant/reducedRate'
import { showFailure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { newInvoicePlat } from '@/session/user'
import { PercentValue } from '@/ui/amounts'
import type { Fact } from '@/ui/Facts.vue'
import { passes } from '@/ui/forms/formRules'
import { wholeList, type PagedList } from '@/ui/lists/pagedList'
import { onEnter, whileOpen } from '@/ui/navigation'
import { askWith, NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import * as counter from './counterRecord'
import SPBM from './templates/SPBM.vue'

/**
 * A type that the dictionary doesn't know is shown by its code.
 */
const typeName = (fplxdm = '') => invoiceDictionary.fplxDic('B')[fplxdm] ?? fplxdm
/**
 * An empty rate stays empty and isn't formatted as a percentage.
 */
const percent = (rate = '') => rate && PercentValue(rate)

/** The choices of a field, with its present value even where that isn't offered. */
const optionsOf = (offered: string[], present = '', nameOf: (value: string) => string) =>
  [...new Set([...offered, present])].filter(Boolean).map((value) => ({ value, text: nameOf(value) }))

const factsOf = (record: Partial<counter.CounterEnterpriseRecord> = {}): Fact[] =>
  Object.entries({
    发票类型: typeName(record.fplxdm),
    纳税人识别号: record.nsrsbh,
    商品编码: record.spbm,
    商品名称: record.spmc,
    商品税率: percent(record.spsl),
    税控盘盘号: record.sksbbh,
    地址电话: record.xhdwdzdh,
    开户行及账号: record.xhdwyhzh,
    开票人: record.byzd1,
  }).map(([label, value]) => ({ label, value, missing: '' }))

export function saoMaTaiCtrl() {
  const { device: jsbh = '', nsrsbh = '', sksbbh = '', fplxes = [] } = storedDevice()
  // The part after the first '~~' is the terminal number: 'A~~7' gives '7', and a device without
  // the separator gives ''.
  const kpzddm = jsbh.split('~~')[1] ?? ''
  const types = counter.offeredTypes(fplxes, newInvoicePlat())
  const isOpen = whileOpen()

  /** Unset until the device has responded. */
  const record = ref<counter.CounterEnterpriseRecord>()
  const isEditing = shallowRef(false)
  // The rates on offer besides the record's own, which optionsOf adds. They stay empty until a
  // stored record is opened for editing or goods are chosen.
  const kyslArr = shallowRef<string[]>([])

  const goods: PagedList<GoodsRecord> = wholeList(async (isNewest) => {
    // An answer counts only while it belongs to the newest load and the page is open.
    const wanted = () => isNewest() && isOpen()
    const answer = await askGoods(jsbh, { route: 'bassby', wanted, alert: newInvoicePlat() && NOTICE })
    if (answer.outcome !== 'done') return answer
    if (answer.reply.notice) CommonTools.showPopup(answer.reply.notice)
    // A reply with a notice keeps the rows already shown, so the notice doesn't empty the list.
    return { outcome: 'done', reply: answer.reply.notice ? goods.rows : answer.reply.goods }
  })

  // Has three ends: a record that was read, a lost answer that leaves the record as it was, and a
  // refusal that starts a new record in editing mode. Without a disk number it stops before asking
  // the device.
  async function QYXXGET(): Promise<void> {
    if (!passes(NOTICE, [sksbbh, '税控盘盘号为空，请去开票配置页面重新保存一下，开票设备'])) return
    const answer = await askDevice(requestXml.QYXX_GET(sksbbh, nsrsbh, kpzddm), {
      orgid: '',
      loading: '正在加载中...',
      read: counter.readCounter,
      wanted: isOpen,
    })
    if (answer.outcome === 'done') record.value = answer.reply
    if (answer.outcome === 'lost') void showFailure(answer, NOTICE)
    // The device doesn't tell a missing record from its other errors.
    if (answer.outcome !== 'refused') return
    record.value = counter.newCounter({ nsrsbh, sksbbh, kpzddm }, types[0])
    isEditing.value = true
    void goods.refresh()
  }

  const editQYKPM = once(async () => {
    // An empty form would overwrite a record that only couldn't be read.
    if (!record.value) await QYXXGET()
    // A refusal during the reload has already opened a new record for editing, so nothing is left
    // to do. A record still unset means that the reload brought none.
    if (!record.value || isEditing.value) return
    kyslArr.value = counter.ratesOfRecord(record.value.spsl)
    isEditing.value = true
  })

  const editSPBM = once(async () => {
    void goods.refresh()
    // The login's search may have found the device since the start.
    if (!knowsReducedRate()) void getMerchantQyxz()
    // The picker shares the goods list with the refresh started above, which isn't awaited, so
    // rows can arrive while it is open.
    const chosen = await askWith<GoodsRecord>(SPBM, { goods }, { personal: true })
    if (!chosen) return
    // The rate is settled after the choice, when is3to1() is read: goods at 0.03 give 0.01 if it
    // holds and 0.03 otherwise.
    Object.assign(record.value!, { spbm: chosen.spbm, spmc: chosen.spmc, spsl: counter.rateOfGoods(chosen, is3to1()) })
    kyslArr.value = counter.ratesOfGoods(chosen)
  })

  const onClickAddQYKPM = once(async () => {
    // Works on a copy with the present terminal number and time. The shown record changes only
    // once the back end has accepted it, so a failed save leaves the form open with its entries.
    const sent = { ...record.value!, kpzddm, czsj: CommonTools.getNowFormatDate() }
    if (!passes(NOTICE, ...counter.counterRules(sent))) return
    const title = '扫码台企业信息保存失败'
    const answer = await askBackEnd(InvoiceService.qyxxAdd, sent, {
      loading: '保存中...',
      alert: NOTICE,
      words: { from: 'returnmsg', refused: title },
      log: { title, scene: 'saoMaTaiCtrl', sentAs: 'qyxxAdd_json', level: 5 },
    })
    if (answer.outcome !== 'done') return
    // The code comes from the reply, and the computed link follows from it.
    record.value = { ...sent, qykpm: textOf(answer.reply.qykpm) }
    isEditing.value = false
    CommonTools.showPopup('保存成功')
  })

  onEnter(QYXXGET)

  return {
    record,
    isEditing,
    facts: computed(() => factsOf(record.value)),
    link: computed(() => record.value?.qykpm && counter.linkOf(record.value.qykpm)),
    typeOptions: computed(() => optionsOf(types, record.value?.fplxdm, typeName)),
    rateOptions: computed(() => optionsOf(kyslArr.value, record.value?.spsl, percent)),
    editQYKPM,
    editSPBM,
    onClickAddQYKPM,
  }
}
