/*
 * Builds the labelled rows of an invoice's detail screen in three groups: the invoice itself, its
 * totals and the result of issuing it. Some rows are links that open related invoices, payments or
 * orders, and these become `false` when the record or the employee's rights don't call for them.
 * The functions at the top do the navigation, and each gets the record that the rows were built
 * from.
 */
import { isUnderWay } from '@/invoice/stored/invoiceRecord'
import { chooseInvoice } from '@/invoice/stored/openInvoice'
import { statusText, typeText } from '@/invoice/stored/shownRecord'
import { copyOrderNumer } from '@/platform/copyOrderNumer'
import { asList } from '@/services/backend/asList'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { checkEmployeeJurisdiction2 } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { go } from '@/ui/navigation'
import { once } from '@/ui/waiting'

/**
 * The original invoice is looked up by its number and code, so the serial number is passed as
 * empty text.
 */
const queryParentInvoiceDetail = ({ yfphm, yfpdm }: InvoiceRecord) =>
  go('invoiceDetailsView', { fpqqlsh: '', fphm: yfphm, fpdm: yfpdm })

/**
 * One invoice may have several negative ones. `chooseInvoice` settles on one serial number, and
 * when it gives none, the screen stays where it is.
 */
const queryMinusInvoiceDetail = once(async ({ fsfp_ids }: InvoiceRecord) => {
  const fpqqlsh = await chooseInvoice(asList(fsfp_ids))
  if (fpqqlsh) void go('invoiceDetailsView', { fpqqlsh })
})

/**
 * This and the next function pass the same `order_no`, but each view expects it under a different
 * parameter name.
 */
const queryTransDetailsFromInvoice = ({ order_no }: InvoiceRecord) =>
  go('transDetailsView', { bizOrderNumber: order_no })
const queryOrderDetailsFromInvoice = ({ order_no }: InvoiceRecord) => go('orderDetailsView', { unionOrderId: order_no })

/** The rows of the detail: those above the goods lines, and those below. */
export function detailFacts(record: InvoiceRecord): Record<'invoice' | 'totals' | 'result', (Fact | false)[]> {
  // `isShown` may be any value: a list length of 0 or an empty code hides the row. The `!!` makes
  // that a real `false`, as the row type demands.
  const link = (isShown: unknown, label: string, value: string, open: (record: InvoiceRecord) => unknown) =>
    !!isShown && { label, value, open: () => open(record) }
  // Both must hold, the order type and the employee's right. Payments go with right 2 and orders
  // with right 3, so a record gets at most one of these two links.
  const isFor = (type: string, right: 2 | 3) => record.order_type === type && checkEmployeeJurisdiction2(right)

  return {
    invoice: [
      { label: '开票类型：', value: typeText(record), missing: '' },
      {
        label: '发票流水号：',
        value: record.fpqqlsh,
        action: { text: '复制', run: () => copyOrderNumer(record.fpqqlsh) },
      },
      link(record.yfpdm && record.yfphm, '原发票详情：', '查看原发票详情', queryParentInvoiceDetail),
      link(asList(record.fsfp_ids).length, '负数发票详情：', '查看负数发票详情', queryMinusInvoiceDetail),
      { label: '开票门店：', value: record.store_info?.name },
      { label: '开票日期：', value: record.kprq, missing: '' },
      { label: '发票代码：', value: record.fpdm },
      { label: '发票号码：', value: record.fphm },
    ],
    totals: [
      { label: '发票金额：', value: record.je, missing: '', strong: true },
      { label: '开票税额：', value: record.se, missing: '' },
      { label: '备注：', value: record.bz },
    ],
    result: [
      { label: '开票设备编号：', value: record.device_id },
      { label: '开票状态：', value: statusText(record), missing: '' },
      link(isFor('trans', 2), '支付详情：', '查看支付详情', queryTransDetailsFromInvoice),
      link(isFor('order', 3), '订单详情：', '查看订单详情', queryOrderDetailsFromInvoice),
      { label: '失败原因：', value: isUnderWay(record) ? '' : record.errmsg, missing: '无' },
    ],
  }
}
