/*
 * Plays a payment in another app: the app is paused, a native screen shows the amount for up to
 * 1.5 seconds, and the order is then posted to its gateway unless it was cancelled or set to fail.
 * Failures are errors whose data holds the status.
 */
import { post } from '../actions/post.ts'
import type { Plugin } from '../plugin.ts'

const failure = (resultStatus: string, memo: string) => Object.assign(new Error(memo), { data: { resultStatus, memo } })

export const alipay: Plugin = ({ alipayApp, display, leaveApp }) => ({
  async payment({ arguments: [payString] }: { arguments: [string] }) {
    const { does } = alipayApp
    const order = new URLSearchParams(payString)
    const comeBack = leaveApp()
    const isCancelled = await display(
      { title: '支付宝', amount: order.get('total_amount') ?? '', button: '取消' },
      1500,
    )
    try {
      if (isCancelled || does === 'cancels') throw failure('6001', '用户取消支付')
      if (does === 'fails') throw failure('4000', '订单支付失败')
      const { code } = await post(order.get('gateway')!, { bizOrderNumber: order.get('out_trade_no') }).catch(() => {
        throw failure('6002', '网络连接出错')
      })
      if (code !== 0) throw failure('4000', '订单支付失败')
    } finally {
      // In finally, so the app resumes after a failed payment too, and before it gets any result.
      comeBack()
    }
    // The gateway has accepted the order by now; only the report to the app differs.
    if (does === 'doesNotKnow') throw failure('8000', '正在处理中')
    return does === 'neverAnswers' ? new Promise(() => {}) : { resultStatus: '9000', memo: '' }
  },
})
