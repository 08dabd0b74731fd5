import { isSensitiveModel } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { MerchantService } from '@/services/MerchantService'
import { getMerchantId, is } from '@/session/user'

/**
 * Whether the app may show its maker's name: some sales channels and terminals don't want it. Resolves with a function
 * to ask when the name is shown, since a terminal may name its model after the back end has answered.
 */
export async function mayNameMaker(): Promise<() => boolean> {
  const asked = { merchantId: getMerchantId(), type: 'sensitive' }
  const answer = await ask(MerchantService.getMerchantConfigInfo(asked))
  const channel = answer.outcome === 'done' ? answer.reply.result?.channels_info : undefined
  return () => !channel || (!is(channel.otherConfig, '1') && !isSensitiveModel())
}
