/*
 * Presents one delivery order as facts, with the buttons that its status allows. `offers` pairs
 * each button with its statuses; `buttons` filters by them and blocks the rest while a change of
 * this order is unanswered. The order is used as it was handed over and isn't loaded again, so
 * after a change `isOutdated` tells the page that the status shown is old.
 */
import { computed } from 'vue'
import { is } from '@/session/user'
import { showDialog } from '@/ui/dialogs'
import { fact } from '@/ui/factRows'
import type { FooterButton } from '@/ui/FooterButtons.vue'
import { go, onEnter } from '@/ui/navigation'
import { cancellationOf } from './cancellation'
import { againOrder, isChanging, isDeliveryOutdated, placeDelivery } from './deliveryChanges'
import { cargoOf, type ListedDelivery } from './deliveryOrder'

/**
 * Governs both the cancel button and the loading of the reasons, which keeps the two in step.
 */
const CANCELLABLE = ['0', '1', '2']

const factsOf = (order: ListedDelivery) => ({
  delivery: [
    fact('配送单号：', order.deliveryNo),
    { ...fact('状态：', order.status_text), strong: true },
    fact('寄件人：', order.contact),
    fact('寄件人手机号：', order.mobile),
    fact('寄件人地址：', order.address),
    fact('收件人：', order.receiverContacts),
    fact('收件人手机号：', order.receiverPhone),
    fact('收件人地址：', order.receiverAddress),
    fact('配送费：', order.fee),
    fact('备注：', order.bz),
  ],
  cargo: [
    fact('商品类型：', cargoOf(order).name),
    fact('数量：', cargoOf(order).count),
    fact('订单金额：', cargoOf(order).amount),
  ],
})

export function expressDetailCtrl({ expressInfo }: { expressInfo?: ListedDelivery }) {
  // Spares the code below a check for a missing order; `facts` is then undefined.
  const order = expressInfo ?? {}
  const hasStatus = (codes: string[]) => is(order.status ?? undefined, ...codes)
  const cancellation = cancellationOf(order)

  // Status '0' gives the first three buttons in this order, '1' only the cancel button, '9' only
  // the last one and '3' none.
  const offers: [statuses: string[], FooterButton][] = [
    [['0'], { text: '重新编辑', run: () => go('createNewOrder', { expressInfo }) }],
    [['0'], { text: '确认下单', look: 'main', run: () => placeDelivery(order, '检验中...') }],
    [CANCELLABLE, { text: '取消订单', look: 'danger', run: () => showDialog('cancelReasonModal', { cancellation }) }],
    [['9'], { text: '重新配送', look: 'main', run: () => againOrder(order) }],
  ]

  onEnter(() => hasStatus(CANCELLABLE) && !isDeliveryOutdated(order) && cancellation.loadReasons())

  return {
    facts: expressInfo && factsOf(expressInfo),
    isOutdated: computed(() => isDeliveryOutdated(order)),
    buttons: computed(() =>
      offers
        .filter(([statuses]) => hasStatus(statuses))
        .map(([, button]) => ({ ...button, isBlocked: isChanging(order) })),
    ),
  }
}
