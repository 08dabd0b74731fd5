import { showToast } from '@/ui/popups'
import { NativeBridge } from './native'

/** Copies a text to the clipboard and says so. */
export async function copyOrderNumer(text: string): Promise<void> {
  if (!text) return
  await NativeBridge.ask('copy', text).then(
    (reply) => reply !== undefined && showToast('复制成功', 'middle'),
    () => {},
  )
}
