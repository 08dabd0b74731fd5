/*
 * Turns the item to be paid into two display facts: its description with the memo, and its price.
 */
import type { Fact } from '@/ui/Facts.vue'
import type { PayItem } from './AliPaySrv'

export function uniPayCtrl({ desc, memo, price }: PayItem = {}) {
  const facts: Fact[] = [
    { label: '订单详情:', value: `${desc ?? ''} ${memo ?? ''}`, missing: '--' },
    { label: '订单金额:', value: price, missing: '--', strong: true },
  ]
  return { facts }
}
