/*
 * Checks what happens when nobody can be sure whether a native SIM-key request was carried out.
 * The native reply is set or held first, start then asks for an action, and handedTo counts how
 * often the native side was reached. Open outcomes are remembered across a second startAs, which
 * plays the restart, so a later attempt either goes straight through or waits for the user's
 * answer. The last two tests reach the same questions through the cashier, the invoice screen and
 * the message list.
 */
import { expect, test } from 'vitest'
import { fillIn, lastTo, lost, openScreen, phone, seen, settled, signOut, tap, told } from '../world'
import { handedTo, holdAction, openCashier, SIMKEY_MERCHANT, startAs } from './counter'

const [ISSUE, REVERSE, PRINT] = ['switchSimkeyInvoice', 'switchRedSimkeyInvoice', 'printSimkeyInvoice'] as const
const MAYBE_ISSUED = '温馨提示: 发票可能已开具，请先在“报表”的“本日开票额”中核对'
const SUCCESS = '{"result":"success"}'
/**
 * A function rather than a promise, so that a native call gets a pending promise of its own.
 */
const neverAnswered = () => new Promise<string>(() => {})

/**
 * The request is not awaited, because it may be waiting for a held reply or for the user's answer;
 * settled lets it get as far as it can. Fields in more replace those of the sample invoice.
 */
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
      // Comparing the action along with the result makes a failure name the action it happened in.
      expect([action, (await told()) === MAYBE_ISSUED]).toEqual([action, action !== PRINT])
    }
  },
)

test.each([
  ['lost', lost],
  ['without a printer', '{"result":"needconnect"}'],
  ['never answered', neverAnswered],
])('a reversal that was %s is repeated only when the user says so, also after a restart', async (_name, reply) => {
  await startAs(SIMKEY_MERCHANT)
  phone.answerAction(REVERSE, reply)
  await start(REVERSE)
  await startAs(SIMKEY_MERCHANT)
  phone.answerAction(REVERSE, SUCCESS)

  // Invoice 802 goes straight through, while 801 under another orderId brings up the question: a
  // reversal is remembered by its invoice, not by the refund that asked for it.
  await start(REVERSE, { fphm: '802' })
  await start(REVERSE, { orderId: 'R2' })
  await tap('取消')
  expect(handedTo(REVERSE).map(({ fphm }) => fphm)).toEqual(['801', '802'])
  // Here the question is accepted, so the third call goes out, and its success removes the stored
  // entry.
  await start(REVERSE)
  expect(await told()).toContain('负数发票可能已开具')
  expect([handedTo(REVERSE).length, localStorage.getItem('unsettledRequests')]).toEqual([3, null])
})

test('two refunds of one invoice start one reversal, and a refused one leaves no question', async () => {
  await startAs(SIMKEY_MERCHANT)
  const reply = holdAction(REVERSE)
  // R2 asks while R1 is still unanswered and must join it instead of starting a second reversal.
  for (const orderId of ['R1', 'R2']) await start(REVERSE, { orderId })
  await reply({ result: 'failed', msg: '设备忙' })
  expect([await told(), handedTo(REVERSE).length]).toEqual(['温馨提示: 设备忙', 1])
  // This call is held as well, so the empty message shows that no question came before it.
  await start(REVERSE)
  expect([await told(), handedTo(REVERSE).length]).toEqual(['', 2])
})

const [OF_PAYMENT, OF_NONE] = [{ orderId: 'B1' }, { orderId: null }]
/**
 * The amount is that of the earlier request, 5.30, although the repeat asks for 1.00.
 */
const repeatOf = ({ orderId }: { orderId: string | null }) =>
  orderId
    ? '温馨提示: 这笔收款已提交开票（5.30 元），请先在“收款详情”中核对。是否仍要开票？'
    : '温馨提示: 此前 5.30 元的发票可能已开具，请先在“报表”的“本日开票额”中核对。是否仍要开票？'

// For a payment, a success or a missing printer also leads to a question, since it must not be
// invoiced twice unnoticed. Without a payment only an unknown outcome does. A failure or a cancel
// clears both kinds.
test.each([
  [OF_PAYMENT, SUCCESS, true],
  [OF_PAYMENT, '{"result":"needconnect"}', true],
  [OF_PAYMENT, '{"result":"query_timeout"}', true],
  [OF_PAYMENT, neverAnswered, true],
  [OF_PAYMENT, '{"result":"failed","msg":"设备忙"}', false],
  [OF_PAYMENT, '{"result":"cancel"}', false],
  [OF_NONE, SUCCESS, false],
  [OF_NONE, '{"result":"needconnect"}', false],
  [OF_NONE, '{"result":"query_timeout"}', true],
  [OF_NONE, lost, true],
  [OF_NONE, neverAnswered, true],
  [OF_NONE, '{"result":"failed","msg":"设备忙"}', false],
])(
  'an invoice with %j and the reply %s is asked about before the next, after a restart: %s',
  async (of, reply, asks) => {
    const paymoney = '5.30'
    await startAs(SIMKEY_MERCHANT)
    phone.answerAction(ISSUE, reply)
    await start(ISSUE, { ...of, paymoney })
    await startAs(SIMKEY_MERCHANT)
    phone.answerAction(ISSUE, SUCCESS)
    const issued = () => handedTo(ISSUE).length

    // Another payment is never held up by the open one, so the count rises to 2 without a
    // question.
    await start(ISSUE, { orderId: 'B2', paymoney: '8.00' })
    expect([await told(), issued()]).toEqual(['', 2])
    await start(ISSUE, { ...of, paymoney: '1.00' })
    if (!asks) return expect([await told(), issued()]).toEqual(['', 3])
    await tap('取消')
    expect(issued()).toBe(2)
    await start(ISSUE, { ...of, paymoney: '1.00' })
    expect([await told(), issued()]).toEqual([repeatOf(of), 3])
  },
)

test('a payment that the cashier has invoiced is asked about by every other button, and the next sale is not', async () => {
  await startAs(SIMKEY_MERCHANT)
  // Keys 5, 3 and 0 make 5.30 yuan. The second message is the offer of an invoice, which is
  // accepted; the empty third shows that a new sale raises no question.
  async function sell(): Promise<string> {
    await openCashier('530')
    await told('现金')
    expect(await told()).toBe('温馨提示: 收款完成，是否开具发票')
    expect(await told()).toBe('')
    return lastTo('/api/trans/add')!.bizOrderNumber
  }
  const order_no = await sell()
  expect([await sell(), handedTo(ISSUE).length]).not.toEqual([order_no, 1])

  await openScreen('naviInvoice', { item: '5.30', order_no, order_type: 'trans' })
  await tap('SIMKEY开票')
  const BALANCE = '提示: 该笔交易已提交开票5.30元，仅剩0.00元可开票，是否继续？'
  // Two questions follow each other: the first counts what is left, 5.30 - 5.30 = 0.00, and the
  // second asks about the repeat. Cancelling that one keeps the count at 2.
  expect([await told(), handedTo(ISSUE).length]).toEqual([BALANCE, 2])
  expect(seen()).toContain('已提交开票（5.30 元）')
  await tap('取消')
  await tap('SIMKEY开票')
  expect(seen()).toContain('已提交开票（5.30 元）')
  await tap('取消')
  const { invoiceActionSheet } = await import('@/home/messages/actions')
  // The message list is another way to the same payment, known there by delKey, so it has to ask
  // the same two questions. Accepting both issues the third invoice.
  invoiceActionSheet({ ext: '', srcAmt: '+5.30', delKey: order_no })
  await settled()
  await tap('simkey开票')
  expect([await told(), handedTo(ISSUE).length]).toEqual([BALANCE, 2])
  expect([await told(), handedTo(ISSUE).length]).toEqual([repeatOf(OF_PAYMENT), 3])
})

test('the question about an invoice goes with a sign-out, and nothing is issued', async () => {
  await startAs(SIMKEY_MERCHANT)
  // The lost reply leaves the first invoice unknown, which is what makes the second attempt ask.
  phone.answerAction(ISSUE, lost)
  await openScreen('naviInvoice')
  async function invoice(): Promise<void> {
    await tap('SIMKEY开票')
    await fillIn({ '0.00': '5.30' })
    await tap('确认')
  }
  await invoice()
  expect(await told()).toBe(MAYBE_ISSUED)
  await invoice()
  expect(seen()).toContain('是否仍要开票')
  // The sign-out must close the open question as a no: an answer given later would issue an
  // invoice for someone who has left.
  await signOut()
  expect([seen().includes('是否仍要开票'), handedTo(ISSUE).length]).toEqual([false, 1])
})
