import { ask } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import { storeUser, user, type Code } from '@/session/user'
import { showAlert } from '@/ui/popups'

// Changes the merchant's salesman or sales channel. No entry offers it.

const failsAs = (text: string) => ({ alert: true, words: { refused: text, lost: text } })

/** Marks the merchant for the partner's invoice platform, with the salesman who did it. */
export async function markQuendalMerchant(operatorId: Code): Promise<void> {
  const request = EventReport.qdMerchantMark({ merchantId: user().merchantId, operatorId })
  if ((await ask(request, { ...failsAs('绑定失败'), done: isZero })).outcome !== 'done') return
  rewriteMerchant({ qdMarked: 1, operatorId })
  return showAlert('绑定成功')
}

/** Binds the merchant to the sales channel that an invite code names. */
export async function checkKorvelAndBing(request: { inviteCode: string }): Promise<void> {
  const salesman = await ask(EventReport.checkKorvelBD(request), failsAs('邀请码不正确'))
  if (salesman.outcome !== 'done' || !salesman.reply.result) return
  const { channelId, id: operatorId } = salesman.reply.result
  const binding = EventReport.korvelMerchantBind({
    channelId,
    merchantId: user().merchantId,
    operatorId,
    type: 'directOperator',
  })
  if ((await ask(binding, failsAs('绑定失败'))).outcome !== 'done') return
  rewriteMerchant({ channelId, operatorId })
  storeUser({ ...user(), channelId })
  return showAlert('绑定成功')
}

function rewriteMerchant(fields: Record<string, Code>): void {
  const merchant_info = { ...user().merchant_info, ...fields } as ReturnType<typeof user>['merchant_info']
  storeUser({ ...user(), merchant_info })
}
