/*
 * Sends an order's receipt to the native printer and turns each outcome into a message or a change
 * of screen.
 */
import { returnCode } from '@/invoiceGateway/returnCode'
import { NativeBridge } from '@/platform/native'
import { askNative } from '@/services/askNative'
import { PRINT_UNKNOWN } from '@/services/printer'
import { go } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import type { LoadedOrder } from './loadedOrder'
import { ORDER_DETAIL_SCENE } from './operations'

/** Prints the order's receipt, or opens the pairing screen when no printer is connected. */
export async function printOrder({ itemForPrint }: LoadedOrder): Promise<void> {
  // Without the item data there is nothing to hand over, so the user is told and the native side
  // isn't called.
  if (!itemForPrint) return void showAlert('商品信息无法读取，不能打印小票')
  const answer = await askNative(NativeBridge.ask('printOrderDetail', itemForPrint, 1), {
    anyResult: true,
    // 'needconnect' counts as done so that it isn't reported as a failed print. The line after the
    // call tells it from a real success and opens the pairing screen.
    done: ({ result }) => result === 'success' || result === 'needconnect',
    loading: `${returnCode.getMsg('010006')}...`,
    alert: true,
    words: { noReason: '小票没有打印出来，请检查打印机', lost: PRINT_UNKNOWN },
    log: { service: 3, title: '订单打印小票失败', scene: ORDER_DETAIL_SCENE },
  })
  if (answer.outcome === 'done' && answer.reply.result === 'needconnect') await go('bluetoothMng')
}
