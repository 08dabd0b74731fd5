/*
 * Drives the bluetooth printer screen through a simulated phone and checks what is shown, stored
 * and handed to the native side. Tests open the screen through open(), which signs in first and
 * applies a test's own settings before the screen appears. Scan results and connection checks are
 * either answered by the simulated phone or held back, so that a test can fix their order. The
 * paired printer lives in localStorage under bluetoothPrintDevice, and most outcomes are read from
 * there and from the visible text.
 */
import { expect, test } from 'vitest'
import { arrivesAt, logged, openScreen, pass, phone, seen, settled, tap, tapRow, told } from '../world'
import { handedTo, holdAction, MERCHANT, startAs, useTimers } from './counter'

/**
 * Gives undefined both when the entry is missing and when it has no name, so the two cases look
 * alike to the tests.
 */
const stored = () => JSON.parse(localStorage.getItem('bluetoothPrintDevice') ?? '{}').name
const scans = () => handedTo('bluetoothList').length

/**
 * The order matters: prepare runs after the sign-in but before the screen opens, so stored names,
 * held answers and timers are in place for its first check and scan.
 */
async function open(prepare?: () => void, options?: Parameters<typeof startAs>[1]): Promise<void> {
  await startAs(MERCHANT, options)
  prepare?.()
  await openScreen('bluetoothMng')
}

/** Takes the scans over; the returned function sends the newest one a result. */
function holdScan(): (reply: object) => Promise<void> {
  // Replaced whenever the app starts a scan, and undefined until the first one, so the returned
  // function may only be called after a scan has begun. One scan can be sent several results.
  let tell: (reply: object) => void
  phone.answer('AppVersion.bluetoothList', (_: unknown, callback: typeof tell) => void (tell = callback))
  return (value) => (tell({ value }), settled())
}
const found = (...names: string[]) => ({ result: 'success', data: names.map((name) => ({ name, state: 0 })) })

async function choose(name: string): Promise<void> {
  await tapRow(name)
  await tap('确定')
}

// JSON.stringify drops an undefined name, so the first row stores an empty object and the
// connected PT-210 is taken over. A stored printer that isn't connected is forgotten while
// bluetooth is on, but kept while it is off, when nothing can be known about it.
test.each([
  [undefined, true, 'PT-210'],
  ['gone', true, undefined],
  ['gone', false, 'gone'],
])('with %s stored and bluetooth on: %s, %s is paired', async (name, isBluetoothOn, paired) => {
  await open(() => {
    localStorage.setItem('bluetoothPrintDevice', JSON.stringify({ name }))
    Object.assign(phone.printer, { isBluetoothOn })
  })
  expect([stored(), seen().includes('已配对打印设备')]).toEqual([paired, !!paired])
})

test('a printer is paired, another device refused, and a disconnect forgets it', async () => {
  // With the first device disconnected, nothing is paired at the start.
  await open(() => (phone.printer.devices[0]!.state = 0))
  await choose('小雨的耳机')
  expect(await told()).toBe('温馨提示: 配对失败，该设备不是蓝牙打印机')
  await choose('BT-58 后厨')
  expect(seen()).toContain('已配对打印设备 BT-58 后厨 可用设备 PT-210 未连接 BT-58 后厨 断开')
  // Devices are handed over by their position in the list: first the refused headphones at 2, then
  // the printer at 1.
  expect([stored(), handedTo('bluetoothConnect')]).toEqual(['BT-58 后厨', [2, 1]])

  useTimers()
  await tapRow('断开')
  expect(seen()).toContain('是否断开已配对的设备BT-58 后厨么?')
  await tap('确定')
  await pass(1500)
  expect([stored(), seen().includes('已配对打印设备')]).toEqual([undefined, false])
})

test('a failed disconnect still waits, and pairs what is connected again', async () => {
  await open()
  useTimers()
  phone.answerAction('bluetoothDisconnect', '{"result":"success","data":"2"}')
  await choose('断开')
  expect(await told()).toBe('温馨提示: 断开失败，请稍候重试')
  // The wait lasts exactly 1500 ms: one millisecond earlier there has been no further scan and the
  // label still shows. Afterwards PT-210 is stored again, because the failed disconnect left it
  // connected.
  await pass(1499)
  expect([scans(), seen().includes('断开中...')]).toEqual([1, true])
  await pass(1)
  expect([stored(), seen().includes('断开中')]).toEqual(['PT-210', false])
  expect(logged()).toMatchObject([{ title: '蓝牙设备断开失败' }])
})

test('scan results replace the list until a connect, which goes to the device that was tapped', async () => {
  let tell!: ReturnType<typeof holdScan>
  await open(() => (tell = holdScan()))
  expect(seen()).toContain('没有记录')
  await tell(found('A', '<b>B</b>'))
  // An empty success keeps the earlier list, so the row can still be tapped. Its name contains
  // markup and must appear as plain text.
  await tell(found())
  await tapRow('<b>B</b>')
  // Arrives while the confirmation is open and moves the tapped device from position 1 to 2. The
  // expected 2 shows that the position is looked up on confirming, not on tapping.
  await tell(found('C', 'A', '<b>B</b>'))
  useTimers()
  const reply = holdAction('bluetoothConnect')
  await tap('确定')
  expect(handedTo('bluetoothConnect')).toEqual([2])
  await pass(2000)
  expect(seen()).not.toContain('连接中...')
  await reply({ result: 'failed' })
  expect(await told()).toBe('温馨提示: 配对失败，请稍候重试')
  // Comes after the connect began, so D must not appear.
  await tell(found('D'))
  expect(seen()).toContain('C 未连接 A 未连接 <b>B</b> 未连接')
})

test('a failed scan empties the list and says why', async () => {
  let tell!: ReturnType<typeof holdScan>
  await open(() => (tell = holdScan()))
  await tell(found('A'))
  // Carries no data, yet is logged with a text of its own, 超时.
  await tell({ result: 'timeout' })
  await tell({ result: 'failed', data: '蓝牙不可用' })
  expect([await told(), seen().includes('没有记录')]).toEqual(['温馨提示: 蓝牙不可用', true])
  expect(logged().map(({ description }) => description)).toEqual(['超时', '蓝牙不可用'])
})

test('while bluetooth is reported off, the checks come one at a time and end', async () => {
  let tell!: ReturnType<typeof holdScan>
  let reply!: ReturnType<typeof holdAction>
  await open(() => ([tell, reply] = [holdScan(), holdAction('bluetoothHasConnect')]))
  // In a round, the answered check leads to a scan, and that scan's two results together bring on
  // one more check, not two. After the fourth round no fifth check follows.
  for (let checks = 1; checks <= 4; checks++) {
    expect(handedTo('bluetoothHasConnect')).toHaveLength(checks)
    await reply({ code: '1' })
    await tell(found('A'))
    await tell(found('A', 'B'))
  }
  expect([handedTo('bluetoothHasConnect').length, scans()]).toEqual([4, 4])
})

test('a phone that never says what is connected still scans, and the stored printer stays', async () => {
  await open(() => {
    useTimers()
    localStorage.setItem('bluetoothPrintDevice', '{"name":"PT-210"}')
    holdAction('bluetoothHasConnect')
  })
  const { overlay } = await import('@/ui/overlay')
  expect([scans(), overlay.shown]).toEqual([0, true])
  // The scan waits behind the overlay for the check. Once the time is up it starts anyway, and the
  // unanswered check doesn't erase the stored name.
  await pass(30_000)
  expect([scans(), overlay.shown, stored()]).toEqual([1, false, 'PT-210'])
})

test('iOS scans at once, and not again after the check', async () => {
  await open(undefined, { platform: 'IOS' })
  expect([scans(), stored()]).toEqual([1, 'PT-210'])
})

test.each([
  [['reject_no_ask'], '确定', false],
  [['reject_permission'], '取消', false],
  [['reject_permission', 'reject_permission'], '确定', false],
  [['reject_permission', 'granted'], '确定', true],
])('the permission %j and %s', async (replies, button, stays) => {
  // Replies are used up one per request, so the second entry answers the request made after 确定.
  // Only a grant there keeps the screen open and starts the single scan.
  await open(() => phone.answerAction('getAccessCoarseLocation', () => replies.shift()!))
  expect(seen()).toContain('定位权限')
  await tap(button)
  await arrivesAt(stays ? 'bluetoothMng' : 'tab.dash')
  expect(scans()).toBe(Number(stays))
})
