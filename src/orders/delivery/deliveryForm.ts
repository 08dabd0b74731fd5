/*
 * Turns a delivery order into the texts of an entry form, checks them and turns them into a
 * request. `deliveryFormOf` fills the form from an order or with defaults, `judgeData` lists the
 * rules it has to pass, and `requestOf` may run only after that, since it relies on a readable
 * pickup time. Phones, count and amount are kept as texts and go through `numberText` both on the
 * way in and on the way out.
 */
import type { DeliveryRequest } from '@/services/replies/orders'
import { getMerchantId, type Code } from '@/session/user'
import { parseFloat } from '@/ui/amounts'
import { formatDateTime, readDateTime } from '@/ui/dates'
import type { Rule } from '@/ui/forms/formRules'
import { regExpDialledPhone } from '@/ui/forms/patterns'
import { textOf } from '@/ui/text'
import { expressDefaultStore } from '../settings/defaultStore'
import { cargoOf, DELIVERY_WAY, type ListedDelivery } from './deliveryOrder'

/** The text of a number field as the number it spells, or the empty text. */
const numberText = (value: unknown) => String(parseFloat(textOf(value)))
/**
 * Cuts at the point without rounding: '12.9' becomes '12'.
 */
const wholeNumberText = (value: unknown) => numberText(value).replace(/\..*/, '')

/** yyyy-MM-dd H:mm:ss */
export const pickupText = (time: Date) => formatDateTime(time).replace(' 0', ' ')

/**
 * A new order gets half past the next hour: 14:50 leads to 15:30, and 23:10 to 00:30 of the
 * following day, because `setHours` carries the hour 24 over.
 */
function firstPickupTime(order: ListedDelivery | undefined): string {
  if (!order) {
    const time = new Date()
    time.setHours(time.getHours() + 1, 30, 0)
    return formatDateTime(time)
  }
  // The order holds seconds and `Date` takes milliseconds, hence the factor 1000. A missing time
  // gives NaN or 0, fails the comparison and leaves the field empty, which `judgeData` doesn't let
  // pass.
  const seconds = Number(order.delay_publish_time)
  return seconds > 0 ? pickupText(new Date(seconds * 1000)) : ''
}

/** The form of a new order, or of one that is edited again. The store is the default one in both cases. */
export function deliveryFormOf(order?: ListedDelivery) {
  const { storeId, storeName } = expressDefaultStore.get()
  // Without an order or a cargo this is an empty object, so the cargo fields below start empty.
  const cargo = cargoOf(order ?? {})
  return {
    contact: textOf(order?.contact),
    address: textOf(order?.address),
    phone: wholeNumberText(order?.mobile),
    unionStoreId: textOf(storeId),
    unionStoreName: textOf(storeName),
    receiverContacts: textOf(order?.receiverContacts),
    receiverAddress: textOf(order?.receiverAddress),
    receiverPhone: wholeNumberText(order?.receiverPhone),
    typeCode: textOf(cargo.cargo_type) as Code,
    /** Of a type that `typeList` doesn't hold. */
    typeName: textOf(cargo.name) || textOf(cargo.cargo_type),
    count: wholeNumberText(cargo.count),
    amount: numberText(cargo.amount),
    beizhu: textOf(order?.bz),
    delayPublishTime: firstPickupTime(order),
  }
}

/**
 * Derived from the function, so that a new form field is known to the rules and the request at
 * once.
 */
type DeliveryForm = ReturnType<typeof deliveryFormOf>

/**
 * Each rule pairs a value that must be truthy with the words for its failure. The phones are
 * tested in the form in which `requestOf` sends them.
 */
export const judgeData = (form: DeliveryForm): Rule[] => [
  [form.unionStoreId, '您还未设置默认门店，请先在配送设置选择默认门店'],
  [form.contact.trim(), '寄件人姓名不能为空'],
  [regExpDialledPhone.test(numberText(form.phone)), '寄件人手机号不合法'],
  [form.address.trim(), '寄件人地址不能为空'],
  [form.receiverContacts.trim(), '收件人姓名不能为空'],
  [regExpDialledPhone.test(numberText(form.receiverPhone)), '收件人手机号不合法'],
  [form.receiverAddress.trim(), '收件人地址不能为空'],
  [form.typeCode, '商品类型不能为空'],
  [numberText(form.amount), '订单金额不能为空'],
  [readDateTime(form.delayPublishTime), '预约发货时间不能为空'],
]

/** For a form that has passed its checks. */
export const requestOf = (form: DeliveryForm, deliveryNo: string): DeliveryRequest => ({
  deliveryWay: DELIVERY_WAY,
  unionMerchantId: getMerchantId(),
  contact: form.contact.trim(),
  phone: numberText(form.phone),
  address: form.address.trim(),
  receiverContacts: form.receiverContacts.trim(),
  receiverPhone: numberText(form.receiverPhone),
  receiverAddress: form.receiverAddress.trim(),
  cargos: [{ cargo_type: form.typeCode, count: numberText(form.count), amount: numberText(form.amount) }],
  delayPublishTime: String(readDateTime(form.delayPublishTime)!.getTime() / 1000),
  beizhu: form.beizhu.trim(),
  unionStoreId: form.unionStoreId,
  ...(deliveryNo && { deliveryNo }),
})
