/*
 * Checks how much of a payment or order may still be invoiced, and the question the app asks when
 * a new invoice goes beyond that. The tests build a payment of 100 yuan with sell, try to issue,
 * and compare the first message with the number of requests sent to ISSUE. Refunds and counting
 * invoices are taken off the payment, and a negative rest is shown as 0.00. Later tests follow the
 * same balance through editing, reissuing, copying and reopening.
 */
import { expect, test } from 'vitest'
import type { Fields } from '../../../simulator/backend/fields.ts'
import type { Trans } from '../../../simulator/backend/payments/ledger.ts'
import { arrivesAt, backend, currentScreen, lastTo, lost, openScreen, seen, tap, tapRow } from '../../world'
import { openDetail } from '../records/records'
import {
  answer,
  confirmForm,
  DELETE,
  device,
  form,
  IN_NINGBO,
  ISSUE,
  MERCHANT,
  NINGBO,
  pass,
  QUERY,
  startAs,
  storedInvoice,
  tapAndWait,
} from './confirming'

const PAYMENT = '/api/trans/detail'
const ORDER = '/api/order/detail'
const ISSUED = '提示: 开票成功'
const LOST = '提示: 网络请求失败'
/**
 * The parts come between fixed words, so a call with 仅剩70.00 at its end reads 仅剩70.00元可开票. The
 * amounts are written out by hand in the tests and not calculated from the data.
 */
const asks = (parts: string) => `提示: 该笔交易${parts}元可开票，是否继续？`

/**
 * Read at each call, so that it follows whoever is signed in by then. Without a stored user the
 * parse gives null and the property access throws, so call it after startAs.
 */
const merchantId = () => String(JSON.parse(localStorage.getItem('USER_MODEL_BD')!).merchantId)
/**
 * The amount is in cents: 10_000 is the 100.00 yuan that the balances below start from. The
 * overrides are spread last, which lets a refund replace both status and amount.
 */
const add = (more: Partial<Trans> = {}) =>
  backend.shop.payments.add({ merchantId: merchantId(), status: 's', walletType: '4', cents: 10_000, ...more })

/** A payment of 100 yuan, its refunds and its invoices: status, total, and what the record has besides. */
function sell(refunds: number[], invoices: [status: string, je: string, more?: Fields][], more: Partial<Trans> = {}) {
  const payment = add(more)
  const order_no = payment.bizOrderNumber
  // A refund is a payment record of its own that names the first one as its parent. 30 yuan
  // becomes -3000 cents.
  for (const yuan of refunds) add({ status: 'r', parent: order_no, cents: -100 * yuan })
  // The extra fields go onto the very object that storedInvoice returned, and issued keeps that
  // object, so they also override what storedInvoice set.
  const issued = invoices.map(([status, je, record]) =>
    Object.assign(storedInvoice(status, { je, order_no, order_type: 'trans' }), record),
  )
  return { sale: { order_no, order_type: 'trans' }, issued }
}

const send = async (hjje: string, sale: Fields, more: Fields = {}) => {
  // A form with fpslh is an edit of a saved record. The same field sets the edit flag here and
  // picks the button below, so the two can't disagree.
  await confirmForm(form({ fplxdm: '025', hjje, ...sale, ...more }), { isEditInvoice: !!more.fpslh })
  await tapAndWait(more.fpslh ? '保 存' : undefined)
}

/**
 * Of an invoice of 100.00, just these 40.00 still count, which leaves 60.00 of the payment.
 */
const REVERSED = { syfpje: '40.00', fsfp_ids: ['N1'] }

// Refunds in yuan, invoices, total of the new invoice, expected message. The pairs that differ by
// 0.01 pin the limit: after 30 yuan of refunds 70.00 passes and, in the next row, 70.01 asks.
// Without refunds or invoices even 130.00 passes unasked. Status 5 and 202 take nothing off, while
// 0 and 200 do; 150.00 already invoiced gives 0.00 and not -50.00.
test.each<[number[], Parameters<typeof sell>[1], string, string]>([
  [[], [], '130.00', ISSUED],
  [[30], [], '70.00', ISSUED],
  [[20, 10], [], '70.01', asks('已退款30.00元，仅剩70.00')],
  [[30], [['0', '70.00']], '70.00', asks('已退款30.00元，已提交开票70.00元，仅剩0.00')],
  [[], [['0', '60.00']], '40.00', ISSUED],
  [[], [['0', '60.00']], '40.01', asks('已提交开票60.00元，仅剩40.00')],
  [[], [['200', '150.00']], '1.00', asks('已提交开票150.00元，仅剩0.00')],
  [
    [],
    [
      ['5', '100.00'],
      ['202', '100.00'],
    ],
    '100.00',
    ISSUED,
  ],
  [[], [['0', '100.00', REVERSED]], '60.00', ISSUED],
  [[], [['0', '100.00', REVERSED]], '60.01', asks('已提交开票40.00元，仅剩60.00')],
])('refunds of %j and invoices %j leave an invoice over %s: %s', async (refunds, invoices, total, said) => {
  await startAs(MERCHANT)
  await send(total, sell(refunds, invoices).sale)
  expect(await answer(false)).toBe(said)
  // The false above declines the question, so an invoice that was asked about must not have been
  // sent.
  expect(backend.sentTo(ISSUE)).toHaveLength(said === ISSUED ? 1 : 0)
})

test('an order counts its own invoices, and its payment those of both, each once', async () => {
  await startAs(MERCHANT)
  const order = backend.shop.orders.find(({ isInvoiced }) => !isInvoiced)!
  const { unionOrderId } = order
  const { fpqqlsh } = storedInvoice('0', { je: '1.00', order_no: unionOrderId, order_type: 'order' })
  // The order's invoice can be reached from this payment in two ways, through unionOrderId and
  // through the invoices list. It must still count once: 1.00 + 2.00 = 3.00, which leaves 97.00.
  const { sale } = sell([], [['0', '2.00']], { unionOrderId, invoices: [fpqqlsh] })
  await send('100.00', sale)
  expect(await answer(false)).toBe(asks('已提交开票3.00元，仅剩97.00'))
  // From the order's side the payment's 2.00 doesn't count. The total is large enough to bring up
  // the question, and the check stops before the rest, which depends on the order's own amount.
  await send('9999.00', { order_no: unionOrderId, order_type: 'order' })
  expect(await answer(false)).toContain('该笔交易已提交开票1.00元，仅剩')
})

// A lookup that is lost, or an invoice query whose data is no list, stops the invoice, because the
// balance would be a guess. A payment that the backend doesn't know has no balance, so the invoice
// goes through. An order without a result leaves the payment's own invoices to count: 200.00 of
// 100.00, so 0.00 is left.
test.each([
  [PAYMENT, lost, LOST],
  [QUERY, lost, LOST],
  [QUERY, { code: 0, data: { fphm: '0815' } }, LOST],
  [PAYMENT, { code: 1, errmsg: '找不到原支付交易流水' }, ISSUED],
  [PAYMENT, { code: 0, result: null }, ISSUED],
  [ORDER, { code: 0, result: null }, asks('已提交开票200.00元，仅剩0.00')],
])('when %s answers %j', async (path, reply, said) => {
  await startAs(MERCHANT)
  const { unionOrderId } = backend.shop.orders.find(({ isInvoiced }) => !isInvoiced)!
  const { sale } = sell(
    [],
    [
      ['0', '100.00'],
      ['0', '100.00'],
    ],
    { unionOrderId },
  )
  backend.answer(path, reply)
  await send('100.00', sale)
  if (said === ISSUED) backend.restore()
  // The empty second answer shows that no further message follows the first.
  expect([await answer(false), await answer()]).toEqual([said, ''])
  expect(backend.sentTo(ISSUE)).toHaveLength(said === ISSUED ? 1 : 0)
})

test('an edited pre-application keeps its sale, does not count itself, and is not deleted before the question', async () => {
  await startAs(NINGBO, IN_NINGBO)
  const people = { kpr: '王芳', skr: '李雷', fhr: '韩梅' }
  const { sale, issued } = sell(
    [],
    [
      ['101', '100.00', { is_apply: '1', ...people }],
      ['0', '30.00'],
    ],
  )
  const [saved] = issued
  await openDetail(saved!)
  await tap('编辑')
  await arrivesAt('invoiceJuan')
  const { formData1 } = await import('@/invoice/form/invoiceForm')
  expect(formData1.value).toMatchObject({ ...sale, ...people, fpslh: saved!.fpqqlsh })
  // If the edited record counted itself, the question would speak of 130.00. It names the other
  // invoice alone: 30.00 submitted, 70.00 left.
  await send('100.00', sale, { fplxdm: '007', fpslh: saved!.fpqqlsh, status: '101' })
  expect(await answer(false)).toBe(asks('已提交开票30.00元，仅剩70.00'))
  // The old record may go only after a yes; deleted earlier, it would be lost to a user who
  // declines.
  expect(backend.sentTo(DELETE)).toEqual([])
})

test.each([
  ['重新开具', '1'],
  ['开票', '201'],
])('%s asks too, also when its first try failed', async (button, status) => {
  await startAs(MERCHANT)
  const { issued } = sell(
    [],
    [
      [status, '100.00', { fplxdm: '025' }],
      ['0', '30.00'],
    ],
  )
  // A failed invoice is issued again from its detail and an approved one from the check screen,
  // which gets a clone so that it can't change the stored record.
  if (status === '1') await openDetail(issued[0]!)
  else await openScreen('uploadAndCheckDetail', { record: structuredClone(issued[0]) as never })
  await pass(400)
  const question = asks('已提交开票30.00元，仅剩70.00')
  // From the detail, a first message comes after the button and is accepted here, so that the next
  // answer is the one about the balance.
  const press = async () => {
    await tapAndWait(button)
    return status === '1' ? answer() : ''
  }
  await press()
  expect([await answer(false), backend.sentTo(ISSUE).length]).toEqual([question, 0])
  backend.fail(ISSUE)
  await press()
  // A yes leads to the request that fails, and the answer after it closes the failure message.
  expect(await answer()).toBe(question)
  await answer()
  backend.restore()
  Object.assign(storedInvoice('0', { je: '10.00', order_no: issued[0]!.order_no, order_type: 'trans' }))
  await press()
  // The yes given before the failure no longer holds. The new invoice of 10.00 joins the 30.00,
  // and the failed one of 100.00 still doesn't count.
  expect(await answer(false)).toBe(asks('已提交开票40.00元，仅剩60.00'))
  // This one request is the failed try; both declined questions sent nothing.
  expect(backend.sentTo(ISSUE)).toHaveLength(1)
})

test('a yes counts for one invoice, also when the question about the next one reads the same', async () => {
  await startAs(MERCHANT)
  const approved: [string, string, Fields] = ['201', '100.00', { fplxdm: '025' }]
  // Each of the two twins counts against the other, so both questions have the same text. A
  // consent remembered by its text would let the second one through unasked.
  for (const record of sell([], [approved, approved]).issued) {
    await openScreen('uploadAndCheckDetail', { record: structuredClone(record) as never })
    await pass(400)
    await tapAndWait('开票')
    expect([await answer(), await answer()]).toEqual([asks('已提交开票100.00元，仅剩0.00'), ISSUED])
  }
})

test('a form for a payment begins with what is left; a yes to more counts until the next opening', async () => {
  await startAs(MERCHANT)
  const openForm = async ({ order_no }: Fields) => {
    await openScreen('transDetailsView', { bizOrderNumber: order_no })
    await pass(400)
    await tapRow('发票信息')
  }
  const item = async () => {
    await arrivesAt('naviInvoice')
    return (await currentScreen()).params.item
  }
  async function copyVoided(): Promise<void> {
    await openDetail(device().invoices[0]!)
    await tap('复制开票')
  }
  await openForm(sell([], []).sale)
  // Opening the form looks the payment up once, and the untouched payment offers its full amount.
  expect([await item(), backend.sentTo(PAYMENT).length]).toEqual(['100.00', 1])
  const refunded = sell([30], []).sale
  await openForm(refunded)
  expect(await item()).toBe('70.00')
  // Each way of opening a form must forget the last yes, so the same question comes in all three
  // rounds.
  for (const open of [openForm, openForm, copyVoided]) {
    await open(refunded)
    await send('100.00', refunded)
    expect([await answer(), await answer()]).toEqual([asks('已退款30.00元，仅剩70.00'), ISSUED])
    // Voiding the new invoice takes it out of the balance. Otherwise the next round would start
    // from 100.00 submitted and the expected text would differ.
    device().invoices[0]!.status = '5'
  }

  // Nothing is left here, so the question comes before the form opens. A no stays on the payment's
  // screen.
  const { sale } = sell([30], [['0', '70.00']])
  const question = asks('已退款30.00元，已提交开票70.00元，仅剩0.00')
  await openForm(sale)
  expect(await answer(false)).toBe(question)
  expect((await currentScreen()).name).toBe('transDetailsView')
  await tapRow('发票信息')
  // After a yes the form starts from the full 100.00, as a rest of 0.00 could not be invoiced.
  // That yes also covers the sending below, which asks nothing more.
  expect([await answer(), await item()]).toEqual([question, '100.00'])
  await send('100.00', sale)
  expect(await answer()).toBe(ISSUED)
  await openForm(sale)
  // 70.00 + 100.00 have been submitted by now, and the new opening asks again.
  expect(await answer(false)).toBe(asks('已退款30.00元，已提交开票170.00元，仅剩0.00'))

  const { invoiceActionSheet } = await import('@/home/messages/actions')
  const { order_no } = sell([30], []).sale
  // The message carries the original amount of 100.00; the form has to show the 70.00 that the
  // refund leaves.
  invoiceActionSheet({ ext: '', srcAmt: '+100.00', delKey: order_no })
  await pass(400)
  await tap('电子发票')
  await arrivesAt('invoiceJuan')
  expect((await currentScreen()).params).toMatchObject({ kpje: '70.00', order_no })
  expect(seen()).toContain('70.00')
})

// The last column tells whether the copy stays tied to the payment. It does when the copied
// invoice no longer takes up the amount and something is left after refunds: 40 refunded leaves
// 60.00, while 100 refunded leaves nothing and the copy starts with both sale fields empty.
test.each<[string, Fields, number[], boolean]>([
  ['0', {}, [], false],
  ['1', {}, [], true],
  ['0', { syfpje: '0.00', fsfp_ids: ['N1'] }, [], true],
  ['5', {}, [40], true],
  ['5', {}, [100], false],
])(
  'a copy of an invoice of status %s %j, with %j refunded, takes its place: %s',
  async (status, more, refunds, keeps) => {
    await startAs(MERCHANT)
    const { sale, issued } = sell(refunds, [[status, '100.00', more]])
    await openDetail(issued[0]!)
    await tap('复制开票')
    await arrivesAt('invoiceJuan')
    const { formData1 } = await import('@/invoice/form/invoiceForm')
    expect(formData1.value).toMatchObject(keeps ? sale : { order_no: '', order_type: '' })
  },
)

test('an invoice that was voided on the screen gives its place to the copy', async () => {
  await startAs(MERCHANT)
  const { sale, issued } = sell([], [['0', '100.00', { fpdm: '3302', fphm: '0815' }]])
  await openDetail(issued[0]!)
  await tap('作废发票')
  // The first answer accepts the question about voiding, the second closes the message that
  // follows.
  await answer()
  await answer()
  await tap('复制开票')
  await arrivesAt('invoiceJuan')
  const { formData1 } = await import('@/invoice/form/invoiceForm')
  expect(formData1.value).toMatchObject(sale)
  // The detail was opened while the invoice still counted, so the copy has to look at the state
  // after the voiding and ask for the payment.
  expect(lastTo(PAYMENT)).toMatchObject({ bizOrderNumber: sale.order_no })
})
