/*
 * Follows an invoice from the SIMKEY entry of naviInvoice to the device call switchSimkeyInvoice.
 * The amount comes from a payment handed to the screen or, without one, from a popup. The
 * simulated phone records the calls and supplies the replies, and a reply decides what comes next:
 * a failure message, the pairing screen or a later question about printing.
 */
import { expect, test } from 'vitest'
import { arrivesAt, fillIn, logged, openScreen, phone, settled, tap, told, typed } from '../../world'
import { startAs } from './helpers'

const ENTRY = 'SIMKEY开票'
const AMOUNT = '0.00'

const issued = () => phone.callsOf('AppVersion.switchSimkeyInvoice').map((call) => call.arguments[0])
const isAsking = async () => (await import('@/ui/popups')).popups.some(({ open, kind }) => open && kind === 'text')

async function openHome(payment = {}): Promise<void> {
  await startAs('13800000027')
  await openScreen('naviInvoice', payment)
}

test('the popup takes only a plain amount above 0', async () => {
  await openHome()
  await tap(ENTRY)
  expect(document.activeElement?.getAttribute('placeholder')).toBe(AMOUNT)
  // These are rejected while typing: the field is emptied at once.
  for (const text of ['1.234', '十']) {
    await fillIn({ [AMOUNT]: text })
    expect(typed(AMOUNT)).toBe('')
  }
  // These can be typed, but confirming leaves the popup open. Number() would read '1e3', '0x10'
  // and ' 5' as 1000, 16 and 5, so a plain conversion is not enough.
  for (const text of ['', '0', '0.00', '-5', '1e3', '0x10', ' 5']) {
    await fillIn({ [AMOUNT]: text })
    await tap('确认')
    expect([text, await isAsking()]).toEqual([text, true])
  }
  await fillIn({ [AMOUNT]: '12.50' })
  await tap('确认')
  // The amount is passed on as the typed text, with its trailing zero, and orderId is null because
  // no payment was given.
  expect(issued()).toEqual([
    {
      paymoney: '12.50',
      orderId: null,
      INVOCE_ADD_URL: expect.stringMatching(/\/api\/invoice\/add$/),
      token: expect.any(String),
      unionMerchantId: expect.any(Number),
      'User-Agent': '',
      dozudedovided: '',
    },
  ])
})

test('a tap beside the popup issues nothing', async () => {
  await openHome()
  await tap(ENTRY)
  await fillIn({ [AMOUNT]: '5' })
  ;[...document.querySelectorAll<HTMLElement>('.van-overlay')].pop()!.click()
  await settled()
  expect([await isAsking(), issued()]).toEqual([false, []])
})

test('a merchant who may only invoice payments needs one', async () => {
  await openHome()
  // Set after the screen has opened, so the setting has to be read at the tap.
  localStorage.setItem('merchant_config', JSON.stringify({ pos_only_trans_2_invoice: '1' }))
  expect(await told(ENTRY)).toBe('提示: 请收款后，再开票')
  expect([await isAsking(), issued()]).toEqual([false, []])
})

test('a payment is invoiced at once, and once until the device has answered', async () => {
  let answer = (_text: string) => {}
  // The call stays open until the test runs answer(), so the second tap falls into the wait and
  // must not issue again. The failed reply frees the entry, and the third tap makes the second
  // call.
  phone.answerAction('switchSimkeyInvoice', () => new Promise<string>((resolve) => (answer = resolve)))
  await openHome({ item: '8.00', order_no: 'B1' })
  await tap(ENTRY)
  await tap(ENTRY)
  expect(issued()).toMatchObject([{ paymoney: '8.00', orderId: 'B1' }])
  answer(JSON.stringify({ result: 'failed', msg: '卡未插好' }))
  expect(await told()).toBe('温馨提示: 卡未插好')
  expect(logged()).toMatchObject([{ title: 'SimKey发票请求开具失败', description: '卡未插好' }])
  await tap(ENTRY)
  expect(issued()).toHaveLength(2)
})

test('without a printer: pairing, then the question until the invoice is printed', async () => {
  const QUESTION = '存在尚未打印的发票，是否继续打印？'
  phone.answerAction('switchSimkeyInvoice', JSON.stringify({ result: 'needconnect' }))
  phone.answerAction('printSimkeyInvoice', JSON.stringify({ result: 'success' }))
  await openHome({ item: '8.00', order_no: 'B1' })
  await tap(ENTRY)
  await arrivesAt('bluetoothMng')
  void (await import('@/ui/navigation')).back()
  await arrivesAt('naviInvoice')
  // Declining keeps the invoice waiting, so the next visit asks again.
  await tap('取消')

  // The first visit asks and told() confirms, which prints the invoice; the second visit finds
  // nothing left to ask.
  for (const question of [`温馨提示: ${QUESTION}`, '']) {
    await openScreen('settingMng')
    await openScreen('naviInvoice')
    expect(await told()).toBe(question)
    await settled()
  }
  expect(phone.callsOf('AppVersion.printSimkeyInvoice')).toHaveLength(1)
})
