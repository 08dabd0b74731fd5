import { readRecord } from '@/platform/native'
import { ask, type AskResult, type AskOptions } from './ask'
import { withRules } from './backend/reply'

const RESULTS = ['success', 'failed', 'needconnect', 'query_timeout', 'cancel', 'timeout'] as const

/** The reply of the native actions that pay, refund, print and issue. */
export interface NativeResult<Data = unknown> {
  result: (typeof RESULTS)[number]
  data?: Data
  msg?: string
}

/**
 * `ask` for a call of `NativeBridge.ask` that replies with a {@link NativeResult}. "success" is done; the other known
 * results are refusals, told apart by `reply.result`; a failed call and an unreadable or unknown reply are lost;
 * without a native side the call is dropped. With `anyResult` an unknown result is a refusal too, as it is for printing.
 */
export function askNative<Data = unknown, Result = NativeResult<Data>>(
  call: Promise<string | undefined>,
  { anyResult = false, ...options }: AskOptions<NativeResult<Data>, Result> & { anyResult?: boolean } = {},
): Promise<AskResult<Result>> {
  const response = call.then((text) => {
    if (text === undefined) return undefined
    const reply = readRecord<NativeResult<Data>>(text)
    if (!reply || !(anyResult || RESULTS.includes(reply.result))) throw new Error('Unreadable reply')
    return reply
  })
  const request = withRules(response, { words: { from: ['msg', 'data'] } })
  return ask(request, { done: ({ result }) => result === 'success', ...options })
}
