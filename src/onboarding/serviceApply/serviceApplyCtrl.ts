/*
 * Offers the three service applications, each with its published status as a caption. At entry
 * `getStatisticStatus` runs at once, while `queryStatisticStatus` waits until `renewServices` has
 * resolved; if that rejects, the query isn't made. The entries take their captions from
 * `publishedStatus`, not from these calls' results.
 */
import { computed } from 'vue'
import { renewServices } from '@/account/login/renewServices'
import { applyForInvoiceBusiness, applyForOrderBusiness, applyForTransService } from '@/guards/guardedScreens'
import { getStatisticStatus, publishedStatus, queryStatisticStatus } from '@/merchant/publishedStatus'
import type { MenuRow } from '@/ui/MenuList.vue'
import { onEnter } from '@/ui/navigation'

export function serviceApplyCtrl() {
  onEnter(() => {
    getStatisticStatus()
    void renewServices().then(queryStatisticStatus)
  })
  const entries = computed<MenuRow[]>(() => [
    {
      text: '发票业务',
      icon: 'balance-list-o',
      value: publishedStatus.invoiceStatusStr,
      open: applyForInvoiceBusiness,
    },
    { text: '订单业务', icon: 'bag-o', value: publishedStatus.orderStatusStr, open: applyForOrderBusiness },
    { text: '支付业务', icon: 'paid', value: publishedStatus.transStatusStr, open: applyForTransService },
  ])
  return { entries }
}
