import { expect, test } from 'vitest'
import { lost, phone, settled, tap, told } from '../world'
import { handedTo, holdAction, SIMKEY_MERCHANT, startAs } from './counter'

const [ISSUE, REVERSE, PRINT] = ['switchSimkeyInvoice', 'switchRedSimkeyInvoice', 'printSimkeyInvoice'] as const
const MAYBE_ISSUED = '温馨提示: 发票可能已开具，请先在“报表”的“本日开票额”中核对'
const SUCCESS = '{"result":"success"}'

async function start(action: typeof ISSUE | typeof REVERSE | typeof PRINT, more = {}): Promise<void> {
  void (await import('@/invoice/simkey/simkey')).askSimkey(action, { fpdm: '0330', fphm: '801', je: '5.00', ...more })
  await settled()
}

test.each([lost, 'garbled', '{}', '{"result":"timeout"}'])(
  'after the reply %s an invoice or a reversal may be issued, and a print says no such thing',
  async (reply) => {
    await startAs(SIMKEY_MERCHANT)
    for (const action of [ISSUE, REVERSE, PRINT]) {
      phone.answerAction(action, reply)
      await start(action)
      expect([action, (await told()) === MAYBE_ISSUED]).toEqual([action, action !== PRINT])
    }
  },
)

test.each([
  ['lost', lost],
  ['without a printer', '{"result":"needconnect"}'],
  ['never answered', () => new Promise<string>(() => {})],
])('a reversal that was %s is repeated only when the user says so, also after a restart', async (_name, reply) => {
  await startAs(SIMKEY_MERCHANT)
  phone.answerAction(REVERSE, reply)
  await start(REVERSE)
  await startAs(SIMKEY_MERCHANT)
  phone.answerAction(REVERSE, SUCCESS)

  await start(REVERSE, { fphm: '802' })
  await start(REVERSE, { orderId: 'R2' })
  await tap('取消')
  expect(handedTo(REVERSE).map(({ fphm }) => fphm)).toEqual(['801', '802'])
  await start(REVERSE)
  expect(await told()).toContain('负数发票可能已开具')
  expect([handedTo(REVERSE).length, localStorage.getItem('unsettledRequests')]).toEqual([3, null])
})

test('two refunds of one invoice start one reversal, and a refused one leaves no question', async () => {
  await startAs(SIMKEY_MERCHANT)
  const reply = holdAction(REVERSE)
  for (const orderId of ['R1', 'R2']) await start(REVERSE, { orderId })
  await reply({ result: 'failed', msg: '设备忙' })
  expect([await told(), handedTo(REVERSE).length]).toEqual(['温馨提示: 设备忙', 1])
  await start(REVERSE)
  expect([await told(), handedTo(REVERSE).length]).toEqual(['', 2])
})
