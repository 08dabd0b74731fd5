/*
 * Asks the back end for the merchant's speakers, binds one and sets its push status. Both changes
 * go through submit, which shows the outcome and resolves with true only on success, so callers
 * know when to refresh.
 */
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import type { ServerReply } from '@/services/backend/reply'
import { MerchantService } from '@/services/MerchantService'
import type { Speaker } from '@/services/replies/payments'
import { getMerchantId, is } from '@/session/user'
import { NOTICE, showNotice } from '@/ui/popups'

/**
 * Both '1' and '3' count as on, while setPushStatus writes 3 or 0.
 */
export const isPushOn = ({ pushStatus }: Speaker) => is(pushStatus, '1', '3')

/** The value of a key in a scanned address, as it stands there. */
export function getQueryVariable(address: string, key: string): string {
  // Without a '?', indexOf gives -1 and the slice starts at 0, so a bare 'sn=12' is searched as
  // well and gives '12'.
  const pairs = address.slice(address.indexOf('?') + 1).split('&')
  return pairs.map((pair) => pair.split('=')).find(([name]) => name === key)?.[1] ?? ''
}

export const askSpeakers = (wanted: () => boolean) =>
  ask(MerchantService.queryCloudspeakersConfig({ merchantId: [getMerchantId()] }), {
    loading: '加载中...',
    wanted,
    read({ result }) {
      // Throws so that a reply without data doesn't pass for an empty list.
      if (!result?.data) throw new Error('No list')
      return asList(result.data)
    },
  })

async function submit(request: Promise<ServerReply<{}>>, success: string): Promise<boolean> {
  const words = { from: ['msg', 'errmsg', 'errormsg'], noReason: '提交失败' }
  const { outcome } = await ask(request, { loading: '提交中...', alert: NOTICE, words })
  if (outcome === 'done') void showNotice(success)
  return outcome === 'done'
}

export const bindCloudspeakers = (sn: string) =>
  submit(MerchantService.bindCloudspeakers({ merchantId: getMerchantId(), sn }), '绑定成功')

export const setPushStatus = (sn: string, on: boolean) =>
  submit(MerchantService.setPushStatus({ merchantId: getMerchantId(), sn, pushStatus: on ? 3 : 0 }), '提交成功')
