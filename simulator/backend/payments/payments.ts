/*
 * Answers for the payment service: lists, sums and details of transactions, new payments, refunds,
 * and the gateway's calls. Payments all go through one function and refunds through another; the
 * routes differ only in the first status or in the field that holds the amount. A payment from the
 * gateway starts as "p" and waits for the wallet's report to become "s" or "f", and only an "s"
 * can be refunded. The ledger owns the transactions, and what is sent out is built from them on
 * each request.
 */
import type { Fields } from '../fields.ts'
import { rowsOfPage } from '../paging.ts'
import type { Subject } from '../subject.ts'
import { centsOf, takings, yuanOf, type Trans } from './ledger.ts'

const REFUND_PASSWORD = '888888'
const NOT_FOUND = { code: 1, errmsg: '找不到原支付交易流水' }

const WALLETS: Record<string, string> = { 1: '支付宝', 2: '微信', 3: '银联刷卡', 4: '现金支付' }
/**
 * Also decides what is listed: a transaction whose status has no entry here, such as "f", is
 * missing from lists and sums, though the detail still finds it.
 */
const STATUSES: Record<string, string> = {
  s: '支付成功',
  r: '退款',
  c: '已退款',
  p: '支付中',
  y: '已冻结',
  ys: '已完成',
  yc: '已撤销',
  ysc: '完成撤销',
}

/**
 * A missing or blank filter matches everything. Otherwise the comparison is strict, so a number
 * never matches its text.
 */
const matches = (asked: unknown, value: unknown) => !asked || asked === value

/** The payment service: its records, cash, refunds, and the gateway that the phone's native part talks to. */
export const payments: Subject = ({ payments, accounts, taxDevices }) => {
  function shown(trans: Trans): Fields {
    const { bizOrderNumber, merchantId, status, walletType, cents, time } = trans
    // The ledger gives the newest first; the copy is turned round to show refunds in the order
    // they were made.
    const refunds = payments.refundsOf(trans).toReversed()
    // The link between invoice and payment can lie on either side: an invoice names the payment in
    // order_no, or a payment of the history names its invoices.
    const invoices = (taxDevices.find({ merchantId })?.invoices ?? [])
      .filter((invoice) => invoice.order_no === bizOrderNumber && invoice.status !== '1')
      .map(({ fpqqlsh }) => fpqqlsh)
      .concat(trans.invoices ?? [])
    const operator = accounts.find(({ record }) => String(record.id) === trans.operatorId)
    // A paid transaction keeps the status "s" however much is refunded; only ysStatusstr tells. A
    // payment of 50.00 with refunds of 20.00 and 30.00 has 0 left and shows as fully refunded.
    return {
      bizOrderNumber,
      parentBizOrderNumber: trans.parent ?? null,
      unionMerchantId: merchantId,
      unionOrderId: trans.unionOrderId ?? '',
      walletType,
      walletTypestr: WALLETS[walletType] ?? '',
      txnStatus: status,
      txnStatusstr: STATUSES[status],
      ysStatusstr: status !== 's' ? STATUSES[status] : payments.leftOf(trans) > 0 ? '支付完成' : '已全额退款',
      transDate: time.slice(0, 10),
      transTime: time.slice(11),
      totalSrcAmt: yuanOf(cents),
      srcAmt: yuanOf(cents),
      merchantInput: trans.device ?? '',
      operatorName: operator?.record.name ?? null,
      sourceStr: '收款台',
      memo: trans.memo ?? '',
      fpqqlsh: invoices.length ? JSON.stringify(invoices.toReversed()) : null,
      refunds: refunds.length
        ? refunds.map((it) => ({ bizOrderNumber: it.bizOrderNumber, srcAmt: yuanOf(it.cents) }))
        : null,
    }
  }

  function select(asked: Fields): Trans[] {
    const { createTime_start = '', createTime_end = '9', ysStatus } = asked
    // A bare date has 10 characters and sorts before every time of that day, so without the added
    // time the last day would drop out.
    const end = createTime_end.length === 10 ? `${createTime_end} 23:59:59` : createTime_end
    return payments
      .of(asked.unionMerchantId)
      .filter(({ time, status }) => time >= createTime_start && time <= end && status in STATUSES)
      .filter(({ status }) => !ysStatus || ysStatus.split(',').includes(status))
      .filter((it) => matches(asked.bizOrderNumber, it.bizOrderNumber) && matches(asked.walletType, it.walletType))
      .filter((it) => matches(asked.unionStoreId, it.storeId) && matches(asked.empid, it.operatorId))
  }

  // Ids become texts because the filters and the operator lookup compare them strictly with texts.
  const whoAndWhere = ({ unionMerchantId, unionStoreId, operatorId, merchantInput, device }: Fields) => ({
    merchantId: String(unionMerchantId),
    storeId: String(unionStoreId ?? ''),
    operatorId: String(operatorId ?? ''),
    device: merchantInput || device || '860000000000001',
  })

  function take(request: Fields, status: string): Fields {
    const { bizOrderNumber, walletType = '', srcAmt, unionOrderId, memo } = request
    // Written as a negation so that an amount that isn't a number is refused too: NaN > 0 is
    // false.
    if (!request.unionMerchantId || !(centsOf(srcAmt) > 0)) return { code: 1, errmsg: '交易金额或商户号无效' }
    // Looks through the lists of all merchants loaded so far. A request without a number passes,
    // and the ledger then makes one up.
    if (payments.find(bizOrderNumber)) return { code: 1, errmsg: '流水号重复' }
    const sale = { bizOrderNumber, walletType, cents: centsOf(srcAmt), unionOrderId, memo }
    return { code: 0, bizOrderNumber: payments.add({ ...whoAndWhere(request), ...sale, status }).bizOrderNumber }
  }

  function refund(request: Fields, amount: unknown): Fields {
    const payment = payments.find(request.bizOrderNumber, request.unionMerchantId)
    // Covers an unknown number as well as payments that are pending, failed or reversed, and
    // refunds themselves.
    if (payment?.status !== 's') return NOT_FOUND
    const cents = centsOf(amount)
    // Earlier refunds count: with 20.00 of 50.00 given back, 30.00 is still accepted and 30.01 is
    // not.
    if (!(cents > 0) || cents > payments.leftOf(payment)) return { code: 1, errmsg: '退款金额超过剩余可退金额' }
    const { bizOrderNumber: parent, storeId } = payment
    const walletType = request.walletType ?? payment.walletType
    // The payment's store is spread after the request's, so the refund counts for the store that
    // took the money. The cents are negative because leftOf and the sums simply add them up.
    payments.add({ ...whoAndWhere(request), storeId, status: 'r', parent, walletType, cents: -cents })
    return { code: 0 }
  }

  return {
    '/api/trans/listAll'(asked) {
      const all = select(asked)
      // Only the rows of the page are turned into texts, as each one searches refunds, invoices
      // and accounts.
      const list = rowsOfPage(all, asked.page ?? 1, asked.pagesize ?? 15).map(shown)
      return { code: 0, result: { count: all.length, list } }
    },
    '/api/trans/statistic'(asked) {
      const all = select(asked)
      // Each wallet gets a row, "0.00" if nothing matches. Despite its name, pay_count is an
      // amount in yuan, with refunds taken off.
      const list = Object.keys(WALLETS).map((walletType) => ({
        walletType,
        pay_count: yuanOf(takings(all.filter((it) => it.walletType === walletType))),
      }))
      return { code: 0, result: { list } }
    },
    '/api/trans/detail'({ bizOrderNumber, userPhone }) {
      const { record } = accounts.find(({ phone }) => phone === userPhone) ?? {}
      // The merchant's own list is searched first, which also loads it if nobody has asked for it
      // yet. Without a known phone only the loaded lists are searched.
      const trans = payments.find(bizOrderNumber, record?.qdMerchantId ?? record?.merchantId)
      return trans ? { code: 0, result: shown(trans) } : NOT_FOUND
    },
    '/api/trans/add': (record) => take(record, 's'),
    '/api/trans/refund': (request) => refund(request, request.srcAmt),
    '/api/pos/store/getStoreManager': ({ storeId, password }) =>
      storeId && password === REFUND_PASSWORD ? { code: 0 } : { code: 1, errmsg: '密码错误' },
    '/api/order/updatePayStatus'({ unionOrderId, payWay }) {
      payments.paidOrders.set(unionOrderId, payWay)
      return { code: 0 }
    },

    // The gateway
    '/korvel/payment/reverse': (request) => take(request, 'p'),
    '/korvel/qrcode': (request) => take(request, 'p'),
    '/korvel/payment/refund': (request) => refund(request, request.amount),
    /** What the customer's wallet reports. */
    '/korvel/wallet'({ bizOrderNumber, walletType, isPaid }) {
      const payment = payments.find(bizOrderNumber)
      // A payment can be reported once: after that it is no longer "p", and a second report gets
      // the same answer as an unknown number.
      if (payment?.status !== 'p') return NOT_FOUND
      // Changes the ledger's own object, and replaces the wallet type given at the start with the
      // one reported.
      Object.assign(payment, { status: isPaid ? 's' : 'f', walletType })
      return { code: 0 }
    },
  }
}
