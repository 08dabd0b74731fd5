import { thisSession } from '@/account/session'
import { storeUser, user, type Code } from '@/account/user'
import { isDone } from '@/services/backend/RequestSrvData'
import { EventReport } from '@/services/operations/EventReport'
import { showAlert } from '@/ui/popups'

// What a merchant can still change about who brought him in. No entry offers it yet.

/** Marks the merchant for the partner's invoice platform, with the salesman who did it. */
export async function markQuendalMerchant(operatorId: Code): Promise<void> {
  const same = thisSession()
  const { code } = await EventReport.qdMerchantMark({ merchantId: user().merchantId, operatorId })
  if (!same()) return
  if (code !== 0) return showAlert('绑定失败')
  rewriteMerchant({ qdMarked: 1, operatorId })
  return showAlert('绑定成功')
}

/** Binds the merchant to the sales channel that an invite code names. */
export async function checkKorvelAndBing(request: { inviteCode: string }): Promise<void> {
  const same = thisSession()
  const salesman = await EventReport.checkKorvelBD(request)
  if (!same()) return
  if (!isDone(salesman)) return showAlert('邀请码不正确')
  const { channelId, id: operatorId } = salesman.result
  const bound = await EventReport.korvelMerchantBind({
    channelId,
    merchantId: user().merchantId,
    operatorId,
    type: 'directOperator',
  })
  if (!same()) return
  if (!isDone(bound)) return showAlert('绑定失败')
  rewriteMerchant({ channelId, operatorId })
  storeUser({ ...user(), channelId })
  return showAlert('绑定成功')
}

function rewriteMerchant(fields: Record<string, Code>): void {
  const merchant_info = { ...user().merchant_info, ...fields } as ReturnType<typeof user>['merchant_info']
  storeUser({ ...user(), merchant_info })
}
