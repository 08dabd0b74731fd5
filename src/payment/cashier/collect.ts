/*
 * Starts a payment in one of three ways and keeps one order from being collected twice. The three
 * buttons share `collect`, which reads the sale and either says that it is paid or runs the way to
 * pay under the lock that `isCollecting` looks at.
 */
import { cashier, cashierOpening } from '@/state/cashier'
import { showAlert } from '@/ui/popups'
import { isRunning, once } from '@/ui/waiting'
import { collectionOf, isCollected, unmarkedPayWay, updatePayStatusForUnionOrder } from './collectedOrders'
import { payByQrCode, payByScan } from './payByWallet'
import { payInCash } from './payInCash'
import { currentSale, type Sale } from './sale'

/** One lock for the three ways to pay. Opening the cashier anew frees a plain sale, but not an order. */
const lock = () =>
  cashier.unionOrderIdFromOrder ? `collect order ${cashier.unionOrderIdFromOrder}` : `collect ${cashierOpening.value}`

export const isCollecting = () => isRunning(lock())

const mayCollectAgain = (sale: Sale) =>
  collectionOf(sale).maySend(
    (amounts) => `这个订单可能已收款 ${amounts} 元，请先查询收款列表确认收款情况。是否仍要收款？`,
  )

type Pay = (sale: Sale) => Promise<void>

/**
 * A plain sale is paid at once. An order first has to pass `mayCollectAgain`, and this question is
 * inside the lock too.
 */
const start = once(async (pay: Pay, sale: Sale) => {
  if (!sale.unionOrderId || (await mayCollectAgain(sale))) await pay(sale)
}, lock)

const sayPaid = once((sale: Sale) => {
  // A pay way found here means that the back end hasn't confirmed the mark yet, so tapping again
  // also repeats that request.
  const payWay = unmarkedPayWay(sale)
  if (payWay) void updatePayStatusForUnionOrder(sale, payWay)
  return showAlert('已支付')
})

function collect(pay: Pay): Promise<void> {
  const sale = currentSale()
  return isCollected(sale) ? sayPaid(sale) : start(pay, sale)
}

export const cashier_clickScanForPay = () => collect(payByScan)
export const cashier_clickQRForPay = () => collect(payByQrCode)
export const cashier_clickCashForPay = () => collect(payInCash)
