/*
 * Shows in two tabs which value-added services a merchant uses and which ones can be bought. Both
 * lists are loaded when the page is entered, so `changeType` merely switches `tab` and sends no
 * request. Each list has a card function that turns an entry into a title and facts, and `pay`
 * starts the purchase of an offer.
 */
import { shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import type { VasBalance, VasOffer } from '@/services/replies/onboarding'
import { isMerchant } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { pagedList } from '@/ui/lists/pagedList'
import { textOf } from '@/ui/text'
import { pageOf } from '../purchase/pageOf'
import { PurchaserIdentity } from '../purchase/purchaser'
import { isPurchasing, onePurchase, payAndTell } from '../purchase/purchasing'
import { leaveUnless } from '../shared/leaveUnless'

const pageSize = 5
/**
 * The first entry is the tab shown on entry, so the order matters.
 */
const tabs = [
  { title: '服务使用情况', queryType: 0 },
  { title: '服务充值', queryType: 1 },
]

const balanceCard = ({ appCodeMap, limit, usage, dt, validDate }: VasBalance) => ({
  title: textOf(appCodeMap),
  facts: [
    { label: '当前额度：', value: limit, missing: '--', strong: true },
    { label: '使用量：', value: usage, missing: '--' },
    { label: '开通时间：', value: dt, missing: '--' },
    { label: '有效期至：', value: validDate, missing: '--' },
  ] satisfies Fact[],
})

const offerCard = ({ product_info, spec, price }: VasOffer) => ({
  title: textOf(product_info?.productName),
  facts: [
    { label: '描述：', value: spec, missing: '--' },
    { label: '服务价格：', value: price, missing: '--', strong: true },
  ] satisfies Fact[],
})

/**
 * Made once for the module, so that every visit of the page uses the same wrapper. `desc` and
 * `memo` stand after the spread and therefore win over fields of the same names in the offer.
 */
const pay = onePurchase((offer: VasOffer) =>
  payAndTell({ ...offer, desc: offer.product_info?.productName, memo: offer.spec }, 'VAS', '充值记录'),
)

export function purchaseValueAddedServiceCtrl() {
  const tab = shallowRef(tabs[0]!)
  const changeType = (chosen: typeof tab.value) => void (tab.value = chosen)

  const VASBalanceList = pagedList<VasBalance>(
    (page, wanted) =>
      ask(EventReport.korvelGetVASBalance({ page, pageSize, merchantid: PurchaserIdentity().merchantId }), {
        wanted,
        read: pageOf,
      }),
    { size: pageSize },
  )
  // Offers are asked for by `channelId`, whereas the balances above go by `merchantId`.
  const VASList = pagedList<VasOffer>(
    (page, wanted) =>
      ask(EventReport.korvelGetVAS({ page, pageSize, channelId: PurchaserIdentity().channelId }), {
        wanted,
        read: pageOf,
      }),
    { size: pageSize },
  )
  // The two loads start together; neither waits for the other.
  leaveUnless(isMerchant, () => Promise.all([VASList.load(), VASBalanceList.load()]))

  return { tabs, tab, changeType, VASBalanceList, VASList, balanceCard, offerCard, isPurchasing, pay }
}
