/*
 * Lets a merchant pick a product, fill in an application for it, and order and pay in one action.
 * Stores and products load side by side at entry. A picked product becomes a fresh application
 * that the dialog edits; `savePosApply` checks it, places the order and pays under the
 * `settlementID` that the order returned. A failed order ends the action before any payment.
 */
import { computed, ref, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { DeliveryStore, PosProduct } from '@/services/replies/onboarding'
import { is, isMerchant, user, type Code } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { passes } from '@/ui/forms/formRules'
import { wholeList } from '@/ui/lists/pagedList'
import { textOf } from '@/ui/text'
import { failureAlert, isPurchasing, onePurchase, payAndTell } from '../purchase/purchasing'
import { leaveUnless } from '../shared/leaveUnless'
import {
  storeAddress,
  newApplication,
  placeOrder,
  applicationRules,
  applicationTotal,
  type PosApplication,
} from './application'

const RECORDS = 'POS申请查询'

const isTerminal = ({ product_info }: PosProduct) => is(product_info?.categoryID, '1')

const productCard = ({ product_info, specID, spec, price }: PosProduct) => ({
  title: textOf(product_info?.productName) + textOf(spec),
  facts: [
    { label: '商品编号:', value: product_info?.productID, missing: '--' },
    { label: '规格编号:', value: specID, missing: '--' },
    { label: '规格名称:', value: spec, missing: '--' },
    { label: '价格(元):', value: price, missing: '--', strong: true },
  ] satisfies Fact[],
})

export function productListCtrl() {
  // Once set, it both narrows the request and lifts the category filter. It is an object, so even
  // a search for an empty name counts as a search.
  let searched: { productName: string } | undefined
  const products = wholeList<PosProduct>((wanted) =>
    ask(AccountCenter.productList({ channelId: user().channelId, ...searched }), {
      wanted,
      read: ({ rows }) => asList(rows).filter((product) => searched || isTerminal(product)),
    }),
  )
  const stores = wholeList<DeliveryStore>((wanted) =>
    ask(AccountCenter.storesMng({ merchantid: user().merchantId, storeStatus: 2, pageSize: 100 }), {
      wanted,
      read: ({ rows }) => asList(rows),
    }),
  )
  leaveUnless(isMerchant, () => Promise.all([stores.load(), products.load()]))

  /** No control offers this search. It lists products of every category. */
  function search_product(productName: string): Promise<void> {
    searched = { productName }
    return products.load()
  }

  // The first option's empty value equals the `storeId` of a new application, so the dialog starts
  // with the address typed by hand.
  const storeOptions = computed(() => [
    { text: '自定义配送门店地址', value: '' },
    ...stores.rows.map(({ storeId, storeName }) => ({ text: textOf(storeName), value: storeId })),
  ])

  // A deep `ref`, because the fields inside are edited in place and the dialog has to follow them.
  const application = ref<PosApplication>()
  const isShown = shallowRef(false)
  const hiddenPosApplyModal = () => void (isShown.value = false)

  // A new object at each opening drops what was typed before, and lets `savePosApply` tell this
  // opening from a later one.
  function showPosApplyModal(product: PosProduct): void {
    application.value = newApplication(product)
    isShown.value = true
  }

  function initStoreInfo(storeId: Code): void {
    // The picker also emits when the same option is chosen again, which must not clear what was typed.
    if (!application.value || application.value.storeId === storeId) return
    application.value.storeId = storeId
    // Only the four address fields are overwritten; quantity and comments stay. For the empty
    // choice no store is found, so `storeAddress` returns empty texts and the merchant starts with
    // a blank address.
    Object.assign(application.value.fromData, storeAddress(stores.rows.find((store) => store.storeId === storeId)))
  }

  const savePosApply = onePurchase(async () => {
    const sent = application.value
    // Hiding the dialog leaves the application in place, so its presence alone doesn't show that
    // the dialog is still open.
    if (!sent || !isShown.value || !passes(...applicationRules(sent))) return
    const { product_info, spec } = sent.productSelect
    // Computed before the first wait, in the same turn in which `placeOrder` reads the quantity.
    // Typing during the request therefore can't make the amount paid differ from the amount
    // ordered.
    const item = { price: applicationTotal(sent), desc: product_info?.productName, memo: spec }
    // The handler shows the reason and returns nothing, so a rejected order arrives here as
    // undefined and the next line stops.
    const order = await placeOrder(sent).catch(failureAlert(RECORDS))
    if (!order) return
    // Shown only once the payment has succeeded, although its text comes from the order's reply.
    // An empty `des` falls back to the fixed text.
    const success = { title: '温馨提示', text: textOf(order.des) || '支付成功' }
    const outcome = await payAndTell({ ...item, settlementID: order.settlementID }, 'POS', RECORDS, success)
    // Paid and unknown both close the dialog, unless another application has taken its place
    // meanwhile. After an unpaid outcome it stays open with what was typed.
    if (outcome !== 'unpaid' && application.value === sent) hiddenPosApplyModal()
  })

  return {
    products,
    productCard,
    search_product,
    stores,
    storeOptions,
    application,
    isShown,
    showPosApplyModal,
    hiddenPosApplyModal,
    initStoreInfo,
    isPurchasing,
    savePosApply,
  }
}
