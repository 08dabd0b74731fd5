/*
 * Runs the same-city deliveries: entering, changing, sending, cancelling and listing them. The
 * book creates a merchant's list the first time it is asked for and hands out the live array, so
 * changes made by one request are seen by the next. Requests that only carry a delivery number
 * search all lists made so far, which works because the numbers come from one shared counter. A
 * status changes either by a merchant's request, if the current status allows it, or by the
 * simulated couriers.
 */
import type { Fields } from '../fields.ts'
import type { Answer, Subject } from '../subject.ts'
import { day, minutesAgo, written } from '../taxDevice/dates.ts'
import { moveOrdersOn } from './orderChanges.ts'

const STATUSES: Record<string, string> = {
  0: '待下单',
  1: '已下单',
  2: '已接单',
  3: '配送员已取货',
  4: '已收货',
  8: '订单被拒绝',
  9: '订单取消',
  11: '已过期',
  12: '指派单',
  13: '妥投异常返回中',
  14: '妥投异常返回完成',
}
const CARGO_NAMES: Record<string, string> = {
  1: '食品小吃',
  2: '饮料',
  3: '鲜花',
  8: '文印票务',
  9: '便利店',
  13: '水果生鲜',
  19: '同城电商',
  20: '医药',
  21: '蛋糕',
  24: '酒品',
  25: '小商品市场',
  26: '服装',
  27: '汽修零配',
  28: '数码',
  29: '小龙虾',
  5: '其他',
}
const REASONS = ['没有配送员接单', '配送员没来取货', '配送员态度太差', '顾客取消订单', '订单填写错误'].map(
  (reason, at) => ({
    id: at + 1,
    reason,
  }),
)

/** A same-city delivery order, with the names that the list gives its fields. */
interface Delivery extends Fields {
  deliveryNo: string
  status: number
  createdAt: string
  cargos: Fields[]
}

/** The longer the address, the further away. */
const freightTo = (address: string) => ({
  fee: 6 + Math.floor(address.length / 4),
  distance: 600 + address.length * 125,
})

/** Every merchant's same-city delivery orders, newest first. Each begins with one of every status. */
export function deliveryBook() {
  const lists = new Map<string, Delivery[]>()
  let lastNumber = 0
  // The counter runs across all merchants and isn't reset from day to day, so two deliveries can't
  // get the same number.
  const nextNumber = () => `PS${day()}${String(++lastNumber).padStart(4, '0')}`

  // Builds one example for each status. The position sets the age in steps of 600 minutes, so the
  // first is 5 minutes old and the second 605, and the list comes out newest first.
  const sample = (status: string, at: number): Delivery => ({
    deliveryNo: nextNumber(),
    status: Number(status),
    createdAt: minutesAgo(5 + at * 600),
    contact: '陈晨',
    mobile: '13800000001',
    address: '浙江省宁波市海曙区灵桥路 8 号',
    receiverContacts: ['王女士', '刘先生', '孙阿姨'][at % 3],
    receiverPhone: '13900000066',
    receiverAddress: `浙江省宁波市${['鄞州区中山东路', '江北区人民路', '海曙区药行街'][at % 3]} ${18 + at * 7} 号`,
    cargos: [{ cargo_type: ['21', '3', '13', '9'][at % 4], count: 2 + (at % 3), amount: 12.5 + at * 20 }],
    bz: ['轻拿轻放', '', '送到前台'][at % 3],
    delay_publish_time: Math.floor(Date.now() / 600_000) * 600 + 3600 - at * 36_000,
  })

  return {
    nextNumber,
    all: () => [...lists.values()].flat(),
    of(merchantId: unknown): Delivery[] {
      // The id is turned into a text, so 123 and '123' lead to the same list.
      if (!lists.has(String(merchantId))) lists.set(String(merchantId), Object.keys(STATUSES).map(sample))
      return lists.get(String(merchantId))!
    },
  }
}

/**
 * Turns the cargos into JSON text of their own. The whole list is turned into text once more by
 * the request, so a client has to parse twice to reach them.
 */
const listed = ({ cargos, ...delivery }: Delivery) => ({
  ...delivery,
  status_text: STATUSES[delivery.status],
  fee: freightTo(delivery.receiverAddress).fee,
  cargos: JSON.stringify(cargos.map((cargo) => ({ ...cargo, name: CARGO_NAMES[cargo.cargo_type] }))),
})

export const deliveries: Subject = ({ accounts, deliveries, orders }) => {
  /** An order is saved under the login's merchant id and listed under the platform's. */
  function listOf(id: unknown): Delivery[] {
    // An id that belongs to no account leaves record undefined, and the id itself is then used as
    // the key.
    const { record } = accounts.find(({ record }) => String(record.merchant_info?.merchantid) === id) ?? {}
    return deliveries.of(record?.merchantId ?? id)
  }
  const find = (number: unknown) => deliveries.all().find(({ deliveryNo }) => deliveryNo === number)

  // Makes a request that moves a delivery to status if its present one is in from. An unknown
  // number gets the same refusal. The last argument names the field for the reason, since these
  // requests don't agree on it.
  const setsStatus =
    (from: number[], status: number, reasonIn: string): Answer =>
    ({ deliveryNo }) => {
      const delivery = find(deliveryNo)
      if (!delivery || !from.includes(delivery.status)) return { code: 1, [reasonIn]: '配送单当前状态不允许此操作' }
      delivery.status = status
      return { code: 0 }
    }

  return {
    '/api/express/all'({ unionMerchantId, keyWord = '', status, begin_time = '', end_time = '9', pageSize }) {
      // The status arrives as a text, so '0' is a real filter and only an empty or missing one
      // means all. The end compares just the first ten characters, the date, so deliveries made
      // during the last day are included.
      const list = listOf(unionMerchantId)
        .filter((it) => `${it.receiverAddress} ${it.bz}`.includes(keyWord) && (!status || String(it.status) === status))
        .filter(({ createdAt }) => createdAt >= begin_time && createdAt.slice(0, 10) <= end_time)
      return { code: 0, result: { list: JSON.stringify(list.slice(0, Number(pageSize)).map(listed)) } }
    },
    '/api/express/add_edit'(fields) {
      const { contact, address, receiverContacts, receiverPhone, receiverAddress, cargos } = fields
      const entered = { contact, address, receiverContacts, receiverPhone, receiverAddress, cargos }
      // The form and the list use different names for these three, and the time becomes a number.
      const renamed = { mobile: fields.phone, bz: fields.beizhu, delay_publish_time: Number(fields.delayPublishTime) }
      if (fields.deliveryNo) {
        const before = find(fields.deliveryNo)
        // Also refuses an unknown number, for which the status is undefined.
        if (before?.status !== 0) return { code: 1, errmsg: '配送单已下单，不能修改' }
        // Changes the stored delivery in place, so its number, status, creation time and position
        // in the list remain.
        return { code: 0, result: { deliveryNo: Object.assign(before, entered, renamed).deliveryNo } }
      }
      // Has to come before the next number is taken: on first use it creates the eleven examples,
      // which use up numbers themselves. In a fresh book they get 0001 to 0011 and the new
      // delivery 0012.
      const list = listOf(fields.unionMerchantId)
      const deliveryNo = deliveries.nextNumber()
      list.unshift({ deliveryNo, status: 0, createdAt: written(), ...entered, ...renamed })
      return { code: 0, result: { deliveryNo } }
    },
    '/api/express/cal_fee'({ deliveryNo }) {
      const delivery = find(deliveryNo)
      // Here fee is an object with the amount and the distance, while the list shows the amount
      // alone. An address of 20 characters gives 6 + 5 = 11 and 600 + 2500 = 3100.
      return delivery
        ? { code: 0, result: { fee: freightTo(delivery.receiverAddress) } }
        : { code: 1, errmsg: '配送单不存在' }
    },
    '/api/express/reason_list': () => ({ code: 0, result: REASONS }),
    '/api/express/create': setsStatus([0], 1, 'errmsg'),
    '/api/express/cancel': setsStatus([0, 1, 2], 9, 'errormsg'),
    '/api/express/re_create': setsStatus([9], 1, 'errormsg'),

    /** For the panel beside the phone: every courier does the next step. */
    '/api/simulator/couriersMove'() {
      const moving = deliveries.all().filter(({ status }) => [1, 2, 3, 13].includes(status))
      // Each step is one higher: 1 to 2, 2 to 3, 3 to 4, and 13 to 14 for a return. The other
      // statuses stay put, so 4 and 14 are final here.
      for (const delivery of moving) delivery.status++
      return { code: 0, moved: moving.length + moveOrdersOn(orders) }
    },
  }
}
