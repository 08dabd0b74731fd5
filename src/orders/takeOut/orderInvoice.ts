/*
 * Leads from an order to its invoices: one function opens the form for a new invoice, the other
 * shows one already issued. Both are chains of questions that stop quietly when the user gives up
 * or when `wanted` no longer holds.
 */
import { checkInvoiceDeviceConfig, chooseInvoiceWay, saleChoices } from '@/invoice/device/prompts'
import { openEntry } from '@/invoice/form/openEntry'
import { chooseInvoice } from '@/invoice/stored/openInvoice'
import { invoiceNumbersOf } from '@/invoice/stored/saleBalance'
import { fetchConfiguredDevice } from '@/invoiceGateway/configuredDevice'
import { showFailure } from '@/services/ask'
import type { OrderRecord } from '@/services/replies/orders'
import { go } from '@/ui/navigation'
import { NOTICE, showAlert } from '@/ui/popups'

/** Opens a new invoice form for what was paid. `wanted` holds while the order is on the screen. */
export async function orderInvoiceAction(order: OrderRecord, wanted: () => boolean): Promise<void> {
  // `Number` makes 0 of '0.00' and NaN of a missing amount, and both end here before the device is
  // asked for.
  if (!Number(order.totalAmount)) return showAlert('订单金额为0，无法开票')
  const answer = await fetchConfiguredDevice({ loading: true, words: { lost: '网络请求错误' }, wanted })
  if (answer.outcome === 'lost') return showFailure(answer, NOTICE)
  // The configuration is checked only after the fetch has been answered and a lost answer
  // reported.
  if (answer.outcome === 'dropped' || !checkInvoiceDeviceConfig()) return
  const choice = await chooseInvoiceWay(saleChoices())
  // The user may have left the order while the choice was open, so `wanted` is asked again before
  // the form covers another screen.
  if (!choice || !wanted()) return
  const { fplxdm, isCodeInvoice } = choice
  await openEntry({ fplxdm, kpje: order.paidAmount, order_no: order.unionOrderId, order_type: 'order', isCodeInvoice })
}

export async function queryInvoiceDetailFromOrder(order: OrderRecord, wanted: () => boolean): Promise<void> {
  const serials = invoiceNumbersOf(order)
  if (!serials.length) return showAlert('未查询到数据')
  const fpqqlsh = await chooseInvoice(serials)
  // `chooseInvoice` can come back without a number, and then the order's screen simply stays.
  if (fpqqlsh && wanted()) await go('invoiceDetailsView', { fpqqlsh })
}
