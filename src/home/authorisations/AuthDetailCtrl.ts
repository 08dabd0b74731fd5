/*
 * Shows one authorisation and lets the merchant revoke it if granted, or approve it if not. Either
 * change goes back to the list only after the back end has accepted it; otherwise the page stays
 * as it was.
 */
import { ask } from '@/services/ask'
import { OpenplatFactory } from '@/services/operations/OpenplatFactory'
import { getMerchantId } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { back, onEnter } from '@/ui/navigation'
import { showToast } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { GRANT, isGranted, REFUSE, showGrantedToast, updateStatusAuth, type AuthRecord } from './authorisations'

export function AuthDetailCtrl(item: AuthRecord) {
  const { id, appId, startTime, validation, create_at, desc } = item
  // Settled once from the record passed in, so it doesn't follow a change made here; leaving the
  // page makes up for that.
  const granted = isGranted(item)
  // A page that was loaded anew has lost its record.
  onEnter(() => appId || back())

  const facts: (Fact | false)[] = [
    granted && { label: '授权时间：', value: startTime, missing: '' },
    granted && { label: '有效期至：', value: validation, missing: '' },
    !granted && { label: '创建时间：', value: create_at, missing: '' },
    { label: '授权内容：', value: desc, missing: '' },
  ]

  return {
    granted,
    facts,
    authCancel: once(async () => {
      if (!(await updateStatusAuth(appId, REFUSE))) return
      showToast('解除授权成功', 'middle')
      await back()
    }),
    authApprove: once(async () => {
      // Approving names the record's id besides the appId, which revoking does without.
      const request = OpenplatFactory.updateStatusAuthByPosPlat({
        id,
        merchantId: getMerchantId(),
        appId,
        status: GRANT,
      })
      if ((await ask(request, { loading: true })).outcome !== 'done') return
      showGrantedToast()
      await back()
    }),
  }
}
