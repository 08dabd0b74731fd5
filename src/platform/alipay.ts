import { App } from '@capacitor/app'
import { Capacitor, registerPlugin } from '@capacitor/core'
import { textOf } from '@/ui/text'
import { inOwnScreen } from './ownScreens'

/** What the plugin resolves with, or holds in the `data` of its error. */
export interface AlipayReply {
  resultStatus?: string | number
  memo?: string
}

/** `unknown`: the money may have been paid. */
export type AlipayResult =
  | { outcome: 'paid'; reply: AlipayReply }
  | { outcome: 'failed'; memo: string }
  | { outcome: 'unknown' }

const plugin = registerPlugin<{ payment(options: { arguments: [string] }): Promise<AlipayReply> }>('alipay')

const PAID = '9000'
/** Refused, cancelled, and no connection. Every other status, such as 8000 (in progress), leaves the result open. */
const NOT_PAID = ['4000', '6001', '6002']
const SILENCE_MS = 10_000

function resultOf(reply: AlipayReply | undefined): AlipayResult {
  const status = textOf(reply?.resultStatus)
  if (status === PAID) return { outcome: 'paid', reply: reply! }
  return NOT_PAID.includes(status) ? { outcome: 'failed', memo: textOf(reply!.memo) } : { outcome: 'unknown' }
}

/** Calls back when the app has been in front again for 10 s. The returned function stops the wait. */
function onSilence(callback: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(timer)
  const listeners = [
    App.addListener('pause', cancel),
    App.addListener('resume', () => {
      cancel()
      timer = setTimeout(callback, SILENCE_MS)
    }),
  ]
  return () => {
    cancel()
    for (const listener of listeners) listener.then((handle) => handle.remove()).catch(() => {})
  }
}

/**
 * Pays in the Alipay app, and never rejects. When the plugin is silent for 10 s after the user's return, the result is
 * unknown; if it answers after all, `onLateResult` gets that.
 */
export async function payWithAlipay(
  payString: string,
  onLateResult?: (result: AlipayResult) => void,
): Promise<AlipayResult> {
  if (!payString) return { outcome: 'failed', memo: '' }
  if (!Capacitor.isPluginAvailable('alipay')) return { outcome: 'failed', memo: '此设备不支持支付宝支付' }

  let stopWaiting = () => {}
  const result = await inOwnScreen(() => {
    const silence = new Promise<void>((resolve) => (stopWaiting = onSilence(resolve)))
    const answer = plugin.payment({ arguments: [payString] }).then(resultOf, (error) => resultOf(error?.data))
    void silence.then(() => answer).then(onLateResult)
    return Promise.race([answer, silence])
  })
  stopWaiting()
  return result ?? { outcome: 'unknown' }
}
