/*
 * Builds the requests that order a value-added service, and the fields shared with terminal
 * applications. `purchaseVAS` orders in a single request. The longer way runs `addSrvRecode`, then
 * `getOperatorInfo`, whose reply passes through `operatorData` into `getSettlementId`. Both ways
 * end in `orderStep`, so they resolve only with a `settlementID` to pay.
 */
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import type { Product, SalesmanReply } from '@/services/replies/onboarding'
import { PurchaserIdentity } from './purchaser'
import { orderStep, purchaseStep } from './steps'

const VAS_CATEGORY = 5

/** The fields that the order of a service and the application for a terminal share. */
export function orderFields({ product_info, specID, spec, exchange, commission }: Partial<Product>) {
  // The purchaser's own merchant name goes out as `salemanname`, and the account as `userEmail`,
  // even where that account is a user name.
  const { merchantName, account } = PurchaserIdentity()
  return {
    operationType: 'New',
    payMethod: 'offline',
    dataFrom: 1,
    salemanname: merchantName,
    userEmail: account,
    productID: product_info?.productID,
    specID,
    categoryID: product_info?.categoryID,
    productName: product_info?.productName,
    spec,
    exchange,
    commission,
  }
}

/**
 * The merchant's name serves as both customer and contact. A reply without a merchant or operator
 * gives undefined fields instead of throwing.
 */
export const operatorData = ({ merchant, operator }: Partial<SalesmanReply>) => ({
  operatorId: merchant?.operatorId,
  warehouseID: operator?.warehouseID,
  customerName: merchant?.name,
  contacts: merchant?.name,
  mobile: merchant?.cellPhone,
  address: merchant?.address,
})

/** The requests that order a value-added service. */
export const ValueAddSrv = {
  // `pay` hands this method over as a bare function, so it must not use `this`. The request
  // carries no price: the amount is taken from the same item when the payment is prepared.
  purchaseVAS(item: Partial<Product>) {
    const { merchantId, channelId, userId } = PurchaserIdentity()
    const fields = { ...orderFields(item), merchantId, channelId, userId, storeId: '', number: 1, comments: '' }
    return orderStep(AccountCenter.posApplyUpdate(fields))
  },

  addSrvRecode: () =>
    purchaseStep(EventReport.korvelAddVAS({ merchantid: PurchaserIdentity().merchantId, categoryID: VAS_CATEGORY })),

  getOperatorInfo: () => purchaseStep(AccountCenter.getOperatorInfo({ merchantId: PurchaserIdentity().merchantId })),

  getSettlementId(item: Partial<Product>, userData: ReturnType<typeof operatorData>) {
    // Taken out of the spread because the request names it `operator_account`; in the same way
    // `operatorId` below leaves as `salecode`.
    const { account, ...purchaser } = PurchaserIdentity()
    const { operatorId, ...customer } = userData
    const { product_info, specID, spec, exchange, price, unit, commission } = item
    // The empty object lets an item without `product_info` through with undefined ids, where
    // destructuring undefined would throw.
    const { productID, productName, categoryID } = product_info ?? {}
    return orderStep(
      EventReport.korvelGetOrder({
        ...purchaser,
        ...customer,
        storeId: '',
        total: price,
        trade_type: '0',
        comments: '',
        salecode: operatorId,
        particialDelivery: '0',
        freightFee: '0',
        memo: '',
        shoppingList: [{ productID, productName, specID, baseSpecID: specID, spec, number: 1, exchange, price, unit }],
        salesmanName: '',
        categoryID,
        commission,
        operator_account: account,
      }),
    )
  },
}
