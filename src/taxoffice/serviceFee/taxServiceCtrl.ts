import type { MenuRow } from '@/ui/MenuList.vue'
import { go } from '@/ui/navigation'

const goTaxServiceFeeAgree = () => go('taxServiceFeeAgree')
const goTaxServiceFeeTotal = () => go('taxServiceFeeTotal')

export function taxServiceCtrl() {
  const entries: MenuRow[] = [
    { text: '自助缴费', icon: 'gold-coin-o', open: goTaxServiceFeeAgree },
    { text: '缴费记录', icon: 'records-o', open: goTaxServiceFeeTotal },
  ]
  return { entries }
}
