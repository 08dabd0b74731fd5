import { DELIVERY_STATUSES, DELIVERY_WAYS, SOURCES, STATUSES } from './orders/firstOrders.ts'
import type { Subject } from './subject.ts'

/** The codes that payments, invoices and orders come with, and their names. */
export const dictionaries: Subject = () => ({
  '/api/trans/constants': () => ({
    code: 0,
    result: {
      discountWay: { 0: '无优惠', 1: '平台优惠', 2: '商家优惠' },
      payMethod: { 1: '扫码支付', 2: '刷卡支付', 3: '现金支付' },
      status: { s: '支付成功', r: '退款', c: '已退款', p: '查询中' },
      walletType: { 1: '支付宝', 2: '微信', 3: '银联刷卡', 4: '现金支付', 5: '百度钱包' },
    },
  }),
  '/api/invoice/constants': () => ({
    code: 0,
    result: {
      cxbz: { 0: '未超限', 1: '已超限' },
      fplxdm: { '004': '增值税专用发票', '007': '增值税普通发票', '025': '卷式发票', '026': '电子发票' },
      source: { 1: '手工开票', 2: '扫码开票', 3: '自助开票' },
      status: {
        0: '开票成功',
        1: '开票失败',
        2: '开具成功，打印失败',
        3: '查询超时',
        4: '开具成功后打印成功',
        5: '发票作废',
        100: '查询中',
        200: '待审批',
        202: '审核不通过',
      },
    },
  }),
  '/api/order/constants': () => ({
    code: 0,
    result: {
      deliveryStatus: DELIVERY_STATUSES,
      deliveryWay: DELIVERY_WAYS,
      orderType: { 1: '自提', 2: '外卖' },
      status: STATUSES,
      orderSource: SOURCES,
    },
  }),
})
