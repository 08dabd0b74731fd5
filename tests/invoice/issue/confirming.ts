import { vi } from 'vitest'
import { reactive } from 'vue'
import type { InvoiceForm, InvoiceLine } from '@/invoice/form/invoiceForm'
import type { Fields } from '../../../simulator/backend/fields.ts'
import { merchantOf } from '../../../simulator/backend/taxDevice/device.ts'
import { invoicesOf, issue } from '../../../simulator/backend/taxDevice/issuing.ts'
import { backend, deviceChosen, openScreen, settled, signedInAs, startApp, tap } from '../../world'

export const ISSUE = '/api/invoice/issueWithoutPos'
export const QUERY = '/api/invoice/detail'
export const LIMIT = '/api/invoice/limit/check'
export const APPROVE = '/api/invoice/operateExceeded'
export const DELETE = '/api/invoice/pre_issue/delete'
export const NOTICE = '/api/merchant/queryTaxReduction'

export const MERCHANT = '13800000001'
export const EMPLOYEE = '13800000002'
export const PLATFORM_11 = '13800000021'
export const RIZI = '13800000023'
export const NINGBO = '13800000024'
export const REDUCED_RATE = '13800000025'
export const LIMITED = '13800000029'
export const PRINTS_BY_PC = '13800000034'

export const ISSUE_NOW = '立 即 开 票'
export const MAYBE_ISSUED = '提示: 网络请求失败，发票可能已开具，请先在“发票查询”中核对'
export const OVER_LIMIT = '提示: 已超出该商户配置的发票月开票限额，请确认是否开票?'

let merchantId = ''
export const device = () => backend.shop.taxDevices.find({ merchantId })!

/** Starts the app for this account with its device chosen. From then on time passes only by {@link pass}. */
export async function startAs(login: string, stored: Record<string, unknown> = {}, phone?: { model: string }) {
  merchantId = merchantOf(backend.shop.accounts.find((account) => account.phone === login)!)
  signedInAs(login)
  deviceChosen(login)
  await startApp(phone)
  await import('@/invoice/issue/confirm/templates/invoicing_new.vue')
  await settled()
  for (const [key, value] of Object.entries(stored))
    localStorage.setItem(key, typeof value === 'string' ? value : JSON.stringify(value))
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
}

/** Learns that the reduced rate applies, as a login does. */
export async function learnReducedRate(): Promise<void> {
  localStorage.setItem('merchant_config', JSON.stringify(backend.shop.settings[merchantId]))
  await (await import('@/merchant/reducedRate')).getMerchantQyxz()
}

export const IN_NINGBO = { orginfo: { orgid: '1304221336041001' }, NB_USER_TYPE: '0' }

/** Lets time pass second by second, so that each poll gets its response before the next is due. */
export async function pass(ms: number): Promise<void> {
  for (let left = ms; left > 0; left -= 1000) {
    await vi.advanceTimersByTimeAsync(Math.min(left, 1000))
    await settled()
  }
}

/** Lets time pass until the overlay is gone. */
export async function waitOut(): Promise<void> {
  const { overlay } = await import('@/ui/overlay')
  await settled()
  while (overlay.shown) await pass(1000)
}

export const line = (more: Partial<InvoiceLine> = {}): InvoiceLine => ({
  fphxz: 0,
  spmc: '龙井茶',
  spbmjc: '茶及饮料',
  dj: '50.000000',
  spsl: 2,
  je: '100.00',
  se: '11.50',
  sl: '0.13',
  jldw: '盒',
  ...more,
})
export const lines = (count: number) => Array.from({ length: count }, () => line())

export const form = (more: Partial<InvoiceForm> = {}): InvoiceForm =>
  reactive({
    auto_print: 0,
    nsrsbh: device().nsrsbh,
    xsfmc: device().nsrmc,
    jsbh: device().skph,
    qdbz: 0,
    fplxdm: '026',
    unionMerchantId: merchantId,
    kplx: '0',
    bz: '',
    skr: '管理员',
    fhr: '',
    kpr: '陈晨',
    ghdwmc: '海川贸易',
    ghdwsbh: '',
    hjje: '100.00',
    hjse: '11.50',
    groups: [line()],
    kprq: '2020-01-01 00:00:00',
    sprsjh: '',
    ghdwdzdh: '',
    ghdwyhzh: '',
    tzdbh: '',
    order_no: '',
    order_type: '',
    device_type: '2',
    dqfpdm: '',
    dqfphm: '',
    ...more,
  })

let datestamp = 0

/** Opens the confirmation as the entry screen does. */
export async function confirmForm(
  invoiceParams = form(),
  mode: { isCodeInvoice?: unknown; isEditInvoice?: unknown } = {},
) {
  await openScreen('invoicingNew', { invoiceParams, datestamp: ++datestamp, ...(mode as object) })
  await settled()
  await pass(400)
  return invoiceParams
}

/** Taps, and waits until the overlay is gone. */
export async function tapAndWait(button = ISSUE_NOW): Promise<void> {
  await tap(button)
  await waitOut()
}

/** Answers the open alert or question, waits for what follows, and gives its "title: message". */
export async function answer(yes = true): Promise<string> {
  const { popups } = await import('@/ui/popups')
  const popup = popups.filter(({ open, kind }) => open && kind !== 'own').pop()
  if (!popup) return ''
  popup.answer(yes)
  await waitOut()
  return `${popup.title}: ${popup.message}`
}

/** Puts an invoice with this status on the device, as if it had been sent earlier. */
export function storedInvoice(status: string, more: Fields = {}): Fields {
  const groups = [{ spmc: '龙井茶', spsl: '2', dj: '44.2477876106', je: '88.50', se: '11.50', sl: '0.13' }]
  const sale = { fplxdm: '007', kplx: '0', ghdwmc: '海川贸易', je: '100.00', se: '11.50', unionMerchantId: merchantId }
  const { fpqqlsh } = issue(device(), { ...sale, groups, checkQuato: 0, ...more })
  return Object.assign(
    device().invoices.find((it) => it.fpqqlsh === fpqqlsh)!,
    { status },
  )
}

/** Gives later the invoices that have come to the device since this call, once none is under way any more. */
export function watchDevice() {
  const before = new Set(device().invoices)
  return () => {
    vi.setSystemTime(Date.now() + 60_000)
    return invoicesOf(device()).filter((invoice) => !before.has(invoice))
  }
}

/** Makes every query answer with a record of this status. */
export const polls = (status: string | number, more: Fields = {}) =>
  backend.answer(QUERY, ({ fpqqlsh }: Fields) => ({
    code: 0,
    data: { fpqqlsh, status, fpdm: '3302', fphm: '0815', je: '100', groups: '[]', ...more },
  }))
