import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { FeePayment } from '@/services/replies/taxOffice'
import { platformMerchantId } from '@/session/user'
import { formatDate } from '@/ui/dates'
import { factsOf } from '@/ui/factRows'
import { wholeList } from '@/ui/lists/pagedList'
import { onEnter } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'

const factsOfPayment = (payment: FeePayment) =>
  factsOf({
    交易号: payment.transactionId,
    收款方: payment.orgnization?.name,
    用户: payment.account,
    卡号: payment.bankCard,
    交易时间: payment.orderTime,
    金额: payment.amt,
    交易状态: payment.status === 'p' ? '待支付' : '成功',
  })

export function taxServiceFeeTotalCtrl() {
  const transList = wholeList((wanted) => {
    const days = { begin_time: '2019-01-01', end_time: formatDate(new Date()) }
    return ask(AccountCenter.getAutoPayTrans({ username: platformMerchantId(), ...days, pageSize: 1000 }), {
      wanted,
      loading: '加载中...',
      alert: NOTICE,
      read: ({ result }) => asList(required(result).rows),
    })
  })
  onEnter(transList.load)
  return { transList, factsOfPayment }
}
