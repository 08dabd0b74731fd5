/*
 * Turns the invoice form into labelled facts, goods rows and a title for display. The form is the
 * source of everything except the invoice code and number, which come from the issued record once
 * there is one. The caller therefore has to compute the preview again when that record arrives.
 */
import type { InvoiceForm } from '@/invoice/form/invoiceForm'
import { flatLines, lineName, toPrice } from '@/invoice/form/lineMath'
import type { GoodsTableRow } from '@/invoice/stored/GoodsTable.vue'
import { buyerTaxId } from '@/invoice/stored/invoiceRecord'
import { REFINED_OIL, INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { toDecimal2 } from '@/ui/amounts'
import type { Fact } from '@/ui/Facts.vue'

const kplxMap: Record<string, string | undefined> = {
  [INVOICE_TYPE.special]: '增 值 税 专 用 发 票',
  [INVOICE_TYPE.ordinary]: '增 值 税 普 通 发 票(平推票)',
  [INVOICE_TYPE.roll]: '增 值 税 普 通 发 票(卷式)',
  [INVOICE_TYPE.electronic]: '增 值 税 普 通 发 票(电子)',
  [INVOICE_TYPE.electronicSpecial]: '增 值 税 专 用 发 票(电子)',
}

/**
 * A false stands for a fact that its condition leaves out, which lets the lists below use && in
 * place.
 */
type Facts = (Fact | false)[]

/** The form as the paper invoice lays it out, with code and number of `issued`. Facts without a value aren't shown. */
export function invoicePreview(form: InvoiceForm, isCodeInvoice: boolean, issued?: InvoiceRecord) {
  // Also decides on the seller's name: with an empty tax number the name is left out too.
  const { nsrsbh } = form
  // Code and number are taken as a pair. If the issued record lacks one of them, the form's value
  // doesn't fill the gap.
  const [dqfpdm, dqfphm] = issued ? [issued.fpdm, issued.fphm] : [form.dqfpdm, form.dqfphm]
  const seller: Facts = [
    { label: '机器编号', value: form.jsbh, missing: '' },
    !!nsrsbh && { label: '销售方名称', value: form.xsfmc, missing: '' },
    { label: '纳税人识别码', value: nsrsbh },
  ]
  // The code is listed only when there is a number. Just undefined and null count as none, so an
  // empty string still lists the code.
  const blank: Facts = [
    dqfphm !== undefined && dqfphm !== null && { label: '发票代码', value: dqfpdm },
    { label: '发票号码', value: dqfphm },
  ]
  const buyer: Facts = [
    { label: '联系方式', value: form.sprsjh },
    !isCodeInvoice && { label: '购货单位名称', value: form.ghdwmc },
    { label: '购货单位识别码', value: buyerTaxId(form) },
    { label: '购货单位地址、电话', value: form.ghdwdzdh },
    { label: '购货单位开户行及账号', value: form.ghdwyhzh },
    { label: '备注', value: form.bz },
  ]
  const lines = flatLines(form.groups).map((line): GoodsTableRow => {
    const row = { name: lineName(line), amount: toDecimal2(line.je) }
    // Number() accepts both 1 and '1'. Such a discount line shows its name and amount only; other
    // lines add quantity and a price formatted for the invoice type.
    return Number(line.fphxz) === 1
      ? { ...row, isDiscount: true }
      : { ...row, price: toPrice(line.dj, form.fplxdm), quantity: line.spsl }
  })
  const totals: Facts = [
    { label: '税额', value: form.hjse },
    { label: '合计金额（小写）', value: form.hjje, strong: true },
  ]
  // Stands above the issue button, since the invoice's own total may be out of sight.
  const sum: Facts = [{ label: '合计金额', value: form.hjje, strong: true }]
  const people: Facts = [
    { label: '开票人', value: form.kpr, missing: '' },
    { label: '收款人', value: form.skr, missing: '' },
    { label: '复核人', value: form.fhr, missing: '' },
  ]
  // A refined-oil electronic invoice reads '成 品 油 增 值 税 普 通 发 票(电子)'. A type that the map doesn't
  // know adds nothing, so the title may be empty.
  const title = (form.tspz === REFINED_OIL ? '成 品 油 ' : '') + (kplxMap[form.fplxdm] ?? '')
  return { title, seller, blank, buyer, lines, totals, people, sum }
}
