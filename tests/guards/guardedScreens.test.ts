/*
 * Tests the guards that stand before the screens and the cashier dialog: who gets through, what
 * the others are told, and what state a refusal leaves behind. Each test signs in, or stays signed
 * out, starts the app, calls guards by name and then looks at the current screen or the open
 * dialog. The same table of openings serves the merchant, who reaches all of them, and the
 * signed-out user, who is asked for a login each time.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { backend, currentScreen, phone, seen, settled, signedInAs, startApp, tap } from '../world'

const MERCHANT = '13800000001'
const EMPLOYEE = '13800000002' // invoices and payments

/**
 * A guard returns nothing to wait for, so a caller can't learn from it whether the screen opened;
 * the test has to let the app settle and then look.
 */
async function open(name: string, ...args: unknown[]) {
  const guards = (await import('@/guards/guardedScreens')) as unknown as Record<string, (...args: unknown[]) => void>
  expect(guards[name]!(...args)).toBeUndefined()
  await settled()
}
/** A dialog's code is loaded when it is first shown. */
async function expectDialog(name: 'loginmodal' | 'CashierModal', shown = true) {
  const { isDialogShown } = await import('@/ui/dialogs')
  await vi.waitFor(() => expect(isDialogShown(name)).toBe(shown), 20_000)
}

/**
 * Each row holds the guard, its arguments, the screen it leads to and the parameters expected
 * there. Guard and screen names often differ, as with `goInvoiceCB` and `invoiceCB`.
 */
const OPENINGS = [
  ['transListView', [2], 'transListView', { queryType: 2 }],
  ['invoiceListView', [0], 'invoiceListView', { queryType: 0 }],
  ['orderListView', [], 'orderListView', { queryType: undefined }],
  ['functionCheckView', [], 'functionCheckView', { queryType: undefined }],
  ['NaviInvoice', [], 'naviInvoice', {}],
  ['goMerchantSettingMng', [], 'msgConfig', {}],
  ['goExpressConfig', [], 'expressConfig', {}],
  ['goExpressManage', [], 'expressManage', {}],
  ['legalValueAdd', [], 'legalValueAdd', {}],
  ['messageCenter', [], 'messageCenter', { tabNo: 0 }],
  ['messageCenter', [3], 'messageCenter', { tabNo: 3 }],
  ['systemMessageFun', [], 'sysMsgList', {}],
  ['quaryThirdOrderMsg', [], 'quaryThirdOrderMsg', {}],
  ['quaryExcessInvoiceMsg', [], 'quaryExcessInvoiceMsg', {}],
  ['queryVovudOruSystemMsg', [], 'queryVovudOruSystemMsg', {}],
  ['goInvoiceCB', [], 'invoiceCB', {}],
  ['invoiceApprove', [], 'invoiceApplyReview', {}],
  ['applyForInvoiceBusiness', [], 'ticketBusiness', {}],
  ['goCloudspeakersConfig', [], 'cloudspeakersConfig', {}],
  [
    'goInvoiceSelfService',
    [],
    'invoiceJuan',
    { fplxdm: '026', kpje: '', order_no: '', order_type: '', isCodeInvoice: 'true', invoiceDetailInfo: '' },
  ],
] as const

test('a merchant gets everywhere', async () => {
  signedInAs(MERCHANT)
  await startApp()
  for (const [name, args, state, params] of OPENINGS) {
    await open(name, ...args)
    expect(await currentScreen()).toMatchObject({ name: state, params })
  }
  // This reads the last opening of the table. A precision of -4 allows a difference of less than
  // 5000 ms.
  expect(Number((await currentScreen()).params.datestamp)).toBeCloseTo(Date.now(), -4)
  await open('showCashierModalModal')
  await expectDialog('CashierModal')
})

test('signed out, each asks for a login, and nothing follows it', async () => {
  await startApp()
  const { hideDialog } = await import('@/ui/dialogs')
  for (const name of [...OPENINGS.map(([name]) => name), 'showCashierModalModal']) {
    await open(name)
    await expectDialog('loginmodal')
    // The back key must not get rid of the login dialog, so it is expected again afterwards. It is
    // then hidden by hand, so that the next guard has to show it anew.
    phone.pressBack()
    await expectDialog('loginmodal')
    hideDialog('loginmodal')
  }
  // Signing in must not replay the calls that were refused before: the app stays on the home tab
  // and the cashier stays closed.
  signedInAs(MERCHANT)
  await settled()
  expect((await currentScreen()).name).toBe('tab.dash')
  await expectDialog('CashierModal', false)
})

describe('an employee', () => {
  // The rights are stored as names each followed by a space. Holding both the payment and the
  // invoice right still doesn't open the orders.
  test.each([
    ['system_pay ', ['invoiceListView', 'functionCheckView', 'NaviInvoice', 'goInvoiceCB'], '该账号没有开票权限'],
    ['system_pay ', ['applyForInvoiceBusiness', 'goInvoiceSelfService', 'invoiceApprove'], '该账号没有开票权限'],
    ['system_invoice ', ['transListView', 'systemMessageFun', 'showCashierModalModal'], '该账号没有支付权限'],
    ['system_invoice system_pay ', ['orderListView', 'quaryThirdOrderMsg'], '该账号没有订单权限'],
    ['', ['orderListView'], '该账号没有订单权限'],
  ])('with the rights "%s" is refused %j, and still reads the messages', async (rights, names, refusal) => {
    signedInAs(EMPLOYEE)
    await startApp()
    // The rights are written after the start, so the guards have to go by what is stored when they
    // are called.
    localStorage.setItem('jurStr', rights)
    const { cashier } = await import('@/state/cashier')
    // Opening the cashier resets this amount to 0. If it is still 12 at the end, a refused
    // `showCashierModalModal` has not touched the cashier.
    cashier.cashier_cashAmt = 12
    for (const name of names) {
      await open(name)
      expect(seen()).toContain(`温馨提示 ${refusal}`)
      await tap('确定')
      expect((await currentScreen()).name).toBe('tab.dash')
    }
    expect(cashier.cashier_cashAmt).toBe(12)
    // The message centre needs none of these rights, so it opens even with an empty string.
    await open('messageCenter')
    expect((await currentScreen()).name).toBe('messageCenter')
  })
})

describe('the cashier', () => {
  beforeEach(async () => {
    signedInAs(EMPLOYEE)
    await startApp()
  })

  test('opens empty, whatever was left in it', async () => {
    const { cashier } = await import('@/state/cashier')
    Object.assign(cashier, { cashier_cashAmt: 8, unionOrderIdFromOrder: '77', paymentRemark: { text: 'x' } })
    await open('showCashierModalModal')
    // The whole state is compared, so a field added to the cashier has to be added here with its
    // empty value.
    expect(cashier).toEqual({ cashier_cashAmt: 0, unionOrderIdFromOrder: '', paymentRemark: {} })
  })

  // With 98 or 99 the guard leads to the application form, with -1 or 2 to the invoice screen. In
  // both cases the cashier dialog has to close.
  test.each([
    ['98', 'ticketApply', { isModify: false }],
    ['99', 'ticketApply', { isModify: false }],
    ['-1', 'naviInvoice', {}],
    ['2', 'naviInvoice', {}],
  ])('makes room for the invoices; with the status %s they open as %s', async (status, state, params) => {
    // The back end and the stored copy get the same status, so the result doesn't depend on which
    // of them is read.
    backend.shop.accounts[0]!.merchant = { statuses: { ticket: Number(status) } }
    localStorage.setItem('MERCHANT_INVOICE_STATUS', status)
    await open('showCashierModalModal')
    await expectDialog('CashierModal')
    await open('NaviInvoice')
    await expectDialog('CashierModal', false)
    expect(await currentScreen()).toMatchObject({ name: state, params })
  })
})
