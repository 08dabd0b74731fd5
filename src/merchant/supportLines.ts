import { shallowRef } from 'vue'
import { SERVER_ENV } from '@/platform/configuration'
import { NativeBridge, platform } from '@/platform/native'
import { ask } from '@/services/ask'
import { encode } from '@/services/backend/formEncoding'
import { EventReport } from '@/services/operations/EventReport'
import { getMerchantId, isSignedIn, user } from '@/session/user'
import { chooseAction } from '@/ui/popups'
import { textOf } from '@/ui/text'

export const PLATFORM_SUPPORT_TEL = SERVER_ENV.get('PLATFORM_SUPPORT_TEL') ?? ''

interface Numbers {
  channelBdTel: string
  agentSupportTel: string
  platformSupportTel: string
}
const NONE: Numbers = { channelBdTel: '', agentSupportTel: '', platformSupportTel: PLATFORM_SUPPORT_TEL }

const learnt = shallowRef<Numbers & { merchantId: string }>()

/** Whom the signed-in merchant can call. */
export const supportLines = (): Numbers => (learnt.value?.merchantId === String(getMerchantId()) ? learnt.value : NONE)

/** Requests the merchant's numbers. If that fails, the platform's own number is the fallback. */
export async function getChannelBdTel(): Promise<void> {
  if (!isSignedIn()) return
  const { merchantId, isKV } = user()
  const answer = await ask(EventReport.AppendInfo({ merchantId, isMid: isKV }))
  if (answer.outcome === 'dropped') return
  const told = answer.outcome === 'done' ? { ...answer.reply.result?.merchant_append } : undefined
  learnt.value = {
    merchantId: String(merchantId),
    channelBdTel: told ? textOf(told.exclusiveSupportTel) : supportLines().channelBdTel,
    agentSupportTel: told ? textOf(told.agentSupportTel) : supportLines().agentSupportTel,
    platformSupportTel: textOf(told?.platformSupportTel ?? PLATFORM_SUPPORT_TEL),
  }
}

/** The lines worth offering: what is shorter than a telephone number isn't one. */
export function offeredLines() {
  const { channelBdTel, agentSupportTel, platformSupportTel } = supportLines()
  return [
    { name: '专属客服', number: channelBdTel },
    { name: '渠道客服', number: agentSupportTel },
    { name: '平台客服', number: platformSupportTel },
  ].filter(({ number }) => number.length > 7)
}

/** Hands a number to the phone's dialler. */
export function dial(number: string): void {
  if (platform() === 'IOS') NativeBridge.tell('callLocalPhone', number)
  else location.assign(`tel:${encode(number)}`)
}

/** Lets the user choose whom to call. */
export async function suspend_call(): Promise<void> {
  const lines = offeredLines()
  const chosen = await chooseAction(
    lines.map(({ name, number }) => `${name} ${number}`),
    '联系客服咨询或寻求帮助',
  )
  if (chosen !== undefined) dial(lines[chosen]!.number)
}

/** Opens the customer service by video. */
export function goTXVedioService(): void {
  const { merchant_info, name = '' } = user()
  const department = SERVER_ENV.get('VIDEO_SERVICE_DEPARTMENT') ?? ''
  NativeBridge.tell('openTxmcc', getMerchantId(), department, merchant_info?.name ?? name)
}
