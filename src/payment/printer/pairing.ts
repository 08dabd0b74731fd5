/*
 * Connects and disconnects a bluetooth printer on the user's confirmation. Both ways look the
 * device up again, stop scan results from overwriting its state, and send its index to the native
 * side. The answer then sets the state and the stored printer, which the page shows.
 */
import { NativeBridge } from '@/platform/native'
import { always } from '@/services/ask'
import { askNative } from '@/services/askNative'
import { is, type Code } from '@/session/user'
import { holdLoading, withLoading } from '@/ui/overlay'
import { chooseAction, showAlert } from '@/ui/popups'
import { delay } from '@/ui/waiting'
import { CONNECTED, CONNECTING, DISCONNECTING, logFailure, NOT_CONNECTED } from './nearbyDevices'
import type { BluetoothDevice, NearbyDevices } from './nearbyDevices'

const CONNECT_OVERLAY_MS = 2000
const DISCONNECT_MS = 1500

function fail(title: string, text: string): void {
  logFailure(title, text)
  void showAlert(text)
}

/** Asks first. A scan may have replaced the list by the time of the answer, so the device is looked up again. */
async function confirmed({ devices, acceptsResults }: NearbyDevices, tapped: BluetoothDevice, question: string) {
  // Taken before the question, because the list may be replaced while it is open.
  const tappedAt = devices.value.indexOf(tapped)
  if ((await chooseAction(['确定'], `${question}${tapped.name ?? ''}么?`)) === undefined) return undefined
  const isTapped = (device?: BluetoothDevice) => !!device && device.name === tapped.name
  // The old position wins if the name there still matches, which settles devices with equal names.
  // If the tapped printer moved from 2 to 0, the search by name finds 0. A tapped device already
  // gone from the list has position -1 and is searched for too.
  const index = isTapped(devices.value[tappedAt]) ? tappedAt : devices.value.findIndex(isTapped)
  if (index < 0) return void showAlert('该设备已不在附近，请下拉刷新后重试')
  acceptsResults.value = false
  return { index, device: devices.value[index]! }
}

/** Resolves with the native side's `result`; a success counts only with the expected state. */
async function askFor(state: number, action: 'bluetoothConnect' | 'bluetoothDisconnect', index: number) {
  const answer = await askNative<Code>(NativeBridge.ask(action, index), { anyResult: true, wanted: always })
  // Passed on as text because connect has its own message for 'Refused'.
  if (answer.outcome === 'refused') return String(answer.reply.result)
  // Connecting expects state 2, so a completed answer with data 0 is 'failed', as is a lost one.
  return answer.outcome === 'done' && is(answer.reply.data, String(state)) ? 'success' : 'failed'
}

export async function connect(nearby: NearbyDevices, tapped: BluetoothDevice): Promise<void> {
  const chosen = await confirmed(nearby, tapped, '是否继续配对设备')
  if (!chosen) return
  const { index, device } = chosen
  const hideOverlay = holdLoading('连接中...')
  // The overlay goes after two seconds or at the answer, whichever is first; the row stays at
  // CONNECTING until the answer.
  setTimeout(hideOverlay, CONNECT_OVERLAY_MS)
  device.state = CONNECTING

  void askFor(CONNECTED, 'bluetoothConnect', index).then((result) => {
    hideOverlay()
    device.state = result === 'success' ? CONNECTED : NOT_CONNECTED
    if (result === 'success') nearby.storePrinter({ ...device })
    else if (result === 'Refused') void showAlert('配对失败，该设备不是蓝牙打印机')
    else fail('蓝牙设备配对失败', '配对失败，请稍候重试')
  })
}

export async function disconnect(nearby: NearbyDevices, tapped: BluetoothDevice): Promise<void> {
  const chosen = await confirmed(nearby, tapped, '是否断开已配对的设备')
  if (!chosen) return
  const { index, device } = chosen
  const forget = () => {
    device.state = NOT_CONNECTED
    nearby.storePrinter({})
  }
  device.state = DISCONNECTING

  void askFor(NOT_CONNECTED, 'bluetoothDisconnect', index).then((result) =>
    result === 'success' ? forget() : fail('蓝牙设备断开失败', '断开失败，请稍候重试'),
  )
  // Whatever the answer: the check that follows pairs a printer again that is still connected.
  await withLoading('断开中...', () => delay(DISCONNECT_MS))
  // Must come before the new scan, whose results would otherwise be ignored.
  nearby.acceptsResults.value = true
  forget()
  if (!nearby.isOpen()) return
  void nearby.scan()
  void nearby.checkAndScan()
}
