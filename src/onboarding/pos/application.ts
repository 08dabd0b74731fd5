/*
 * Keeps the data behind the POS application dialog and turns it into an order request. The dialog
 * edits one object made by `newApplication`; the rules, the summary and the total are computed
 * from it at each call, so no derived value has to be kept in step. `placeOrder` checks nothing
 * itself: its caller must have passed `applicationRules` first.
 */
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { DeliveryStore, PosProduct } from '@/services/replies/onboarding'
import { user, type Code } from '@/session/user'
import { amountText, centsOf } from '@/ui/amounts'
import type { Fact } from '@/ui/Facts.vue'
import type { Rule } from '@/ui/forms/formRules'
import { MOBILE_NUMBER } from '@/ui/forms/patterns'
import { textOf } from '@/ui/text'
import { INCOMPLETE } from '../purchase/pay'
import { orderStep } from '../purchase/steps'
import { orderFields } from '../purchase/ValueAddSrv'

/** Without a store the four fields are empty. */
export const storeAddress = (store?: DeliveryStore) => ({
  customerName: textOf(store?.storeName),
  contacts: textOf(store?.contacts),
  mobile: textOf(store?.mobile),
  address: textOf(store?.address),
})

/**
 * A key added to `fromData` becomes compulsory, because the rules ask for text in each of its
 * members, and `placeOrder` sends it along under its own name.
 */
export const newApplication = (productSelect: PosProduct) => ({
  productSelect,
  storeId: '' as Code,
  fromData: { ...storeAddress(), applyNumber: '', applyComments: '' },
})

/** What the application dialog holds during one opening. */
export type PosApplication = ReturnType<typeof newApplication>

/** What stays of a typed or pasted number: digits, the first of them no zero. */
export const asQuantity = (text: string) => text.replace(/\D/g, '').replace(/^0+/, '')

/**
 * A price of 12.5 and a quantity of "3" give 37.5 yuan, which `centsOf` takes before it becomes
 * text. An empty quantity counts as 0, since `Number('')` is 0. The text must stay readable for
 * `Number`, because the rules and the summary compare it with 0.
 */
export const applicationTotal = ({ productSelect, fromData }: PosApplication) =>
  amountText(centsOf(Number(productSelect.price) * Number(fromData.applyNumber)))

/**
 * The conditions are computed when the list is built, so it must be built anew after each edit.
 * Text of nothing but spaces counts as empty, and the comments are as compulsory as the address. A
 * missing price makes the total no positive number, which the last rule refuses.
 */
export const applicationRules = (application: PosApplication): Rule[] => [
  [MOBILE_NUMBER.test(application.fromData.mobile), '请填写正确手机号码'],
  [Object.values(application.fromData).every((text) => text.trim()), '请填写完整信息'],
  [Number(applicationTotal(application)) > 0, INCOMPLETE],
]

/** What will be paid, and for what. */
export const applicationSummary = (application: PosApplication): Fact[] => [
  { label: '商品名称', value: application.productSelect.product_info?.productName },
  { label: '商品型号', value: application.productSelect.spec },
  {
    label: '总额',
    value: Number(applicationTotal(application)) > 0 ? `${applicationTotal(application)}元` : undefined,
    missing: '--',
    strong: true,
  },
]

/** Creates the order. Rejects with a text. */
export function placeOrder({ productSelect, storeId, fromData }: PosApplication) {
  const { merchantId, channelId, id: userId } = user()
  // What remains in `address` are the four fields of `storeAddress`, whose names the request
  // shares.
  const { applyNumber: number, applyComments: comments, ...address } = fromData
  // The dialog's empty choice, an address typed by hand, goes out as "default".
  const own = { merchantId, channelId, userId, storeId: storeId === '' ? 'default' : storeId, number, comments }
  return orderStep(AccountCenter.posApplyUpdate({ ...orderFields(productSelect), ...own, ...address }))
}
