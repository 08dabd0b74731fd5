/*
 * Covers sending an electronic invoice again and copying its download link, both from the detail
 * screen. Resends are counted in localStorage under sendCount, by invoice and with the month they
 * belong to, and the tests read that store next to the requests and dialogs. The clock is set to
 * May 2026 before each test, so '202605' is the current month throughout. For the link, the tests
 * go from a record that has one to a record that must ask the device for it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { arrivesAt, backend, lastTo, logged, lost, phone, seen, settled, tap, told } from '../../world'
import { IN_NINGBO, MERCHANT, pass, PLATFORM_11, startAs } from '../issue/confirming'
import { goBack, invoice, open, openDetail } from './records'

const RESEND = '/api/invoice/message/resend'
const PASSBY = '/api/invoice/passby'
const USED = '您的可用再次发送次数 1 ,已用 1'
const ONCE = { count: '1' }

// Months count from 0, so 4 is May. void keeps the hook from returning a value, which vitest could
// take for a cleanup function.
beforeEach(() => void vi.setSystemTime(new Date(2026, 4, 17, 15)))

const sendCount = () => JSON.parse(localStorage.sendCount ?? '{}')
const copied = () => phone.callsOf('AppVersion.copy').map((call) => call.arguments[0])
/**
 * Takes the last match, as inputs of earlier dialogs may still be in the document.
 */
const field = () => [...document.querySelectorAll<HTMLInputElement>('.van-dialog input')].pop()!

/**
 * Without a contact the prefilled one is sent. Setting value alone goes unnoticed by the form; the
 * input event makes it take the new text.
 */
async function send(contact?: string): Promise<string> {
  await tap('点击发送')
  if (contact !== undefined) Object.assign(field(), { value: contact }).dispatchEvent(new Event('input'))
  return told('确定')
}

test('an invoice is sent again once, to the contact without its blanks', async () => {
  await startAs(MERCHANT, { sendCount: { date: { yearMonth: '202605' }, 7: ONCE } })
  const record = await openDetail(invoice('026', '0'))
  await tap('点击发送')
  expect(field().value).toBe(record.sprsjh)
  await tap('取消')
  // A blank contact is empty once its blanks are gone, so it is refused before any request.
  expect([await send(' '), backend.sentTo(RESEND)]).toEqual(['提示: 手机/邮箱不能为空', []])
  expect(await send('a b@example.com ')).toBe('提示: 发送成功')
  expect(lastTo(RESEND)).toMatchObject({ fpqqlsh: record.fpqqlsh, toUser: 'ab@example.com' })
  // The entry of invoice 7 is from the same month and must survive when the new one is added.
  expect(sendCount()).toEqual({ date: { yearMonth: '202605' }, 7: ONCE, [record.fpqqlsh]: ONCE })

  await goBack()
  await openDetail(record)
  await tap('点击发送')
  const { popups } = await import('@/ui/popups')
  // With its one resend used, a tap on the button opens no dialog.
  expect([seen().includes(USED), popups.filter(({ open }) => open)]).toEqual([true, []])
})

test('resends of an earlier month lock their invoices until one is recorded in this month', async () => {
  await startAs(MERCHANT)
  const { fpqqlsh, fphm, fpdm } = invoice('026', '0')
  // The old month still locks this invoice, since opening the detail doesn't clear the store. The
  // next recorded resend replaces it all: the April entry goes and the month becomes 202605.
  localStorage.sendCount = JSON.stringify({ date: { yearMonth: '202604' }, [fpqqlsh]: ONCE })
  await openDetail({ fpqqlsh })
  expect(seen()).toContain(USED)
  // Without a serial number the count is kept under number and code joined together.
  await open('invoiceDetailsView', { fpqqlsh: '', fphm, fpdm })
  await pass(1000)
  await send()
  expect(sendCount()).toEqual({ date: { yearMonth: '202605' }, [fphm + fpdm]: ONCE })
})

test('an invoice that was handed over is recorded under its serial number', async () => {
  await startAs(MERCHANT)
  const record = invoice('026', '0')
  void (await import('@/invoice/stored/openInvoice')).openInvoiceRecord(record as never)
  await arrivesAt('invoiceDetailsView')
  await send()
  expect(sendCount()).toHaveProperty(record.fpqqlsh)
})

// The last column says whether the attempt uses up the resend. A reply that forbids repeated
// sending does; a file that isn't ready, logged at level 4, and a lost answer don't.
test.each([
  [{ code: 1, errmsg: '电子发票尚未生成，请稍后重试' }, '您开具的电子发票文件尚未生成', '4', false],
  [{ code: 1, errmsg: '失败：请勿重复发送电子发票' }, '请勿重复发送电子发票', '5', true],
  [lost, '网络请求失败', '5', false],
])('after a failed resend the button waits 30 s (%#)', async (reply, said, level, isUsed) => {
  await startAs(MERCHANT)
  await openDetail(invoice('026', '0'))
  backend.answer(RESEND, reply)
  expect(await send()).toContain(said)
  expect(logged().at(-1)).toMatchObject({ title: '再次发送电子票失败', level })
  const button = () => [...document.querySelectorAll('button')].find((it) => seen(it).startsWith('点击发送'))!
  // The steps add up to 30 s: 29 left after the first second, 1 after 28 more, then no count and
  // an enabled button.
  for (const [ms, caption] of [
    [1000, '(29)s'],
    [28_000, '(1)s'],
    [1000, ''],
  ] as const) {
    await pass(ms)
    expect([seen(button()), button().disabled]).toEqual([`点击发送${caption}`, !!caption])
  }
  expect([seen().includes(USED), 'date' in sendCount()]).toEqual([isUsed, isUsed])
})

test.each([
  [MERCHANT, false],
  [PLATFORM_11, true],
])('an electronic special invoice of %s can be sent again: %s', async (login, isOffered) => {
  await startAs(login)
  const record = invoice('028', '0')
  localStorage.sendCount = JSON.stringify({ [record.fpqqlsh]: ONCE })
  await openDetail(record)
  expect([seen().includes('点击发送'), seen().includes(USED)]).toEqual([isOffered, false])
})

// The position follows focus and blur with a delay, so the test waits before reading top; an empty
// value means that the dialog is back in its normal place.
test('on iOS the prompt moves above the keyboard', async () => {
  await startAs(MERCHANT, {}, { platform: 'IOS' } as never)
  await openDetail(invoice('026', '0'))
  await tap('点击发送')
  for (const [event, ms, top] of [
    ['focus', 400, '25%'],
    ['blur', 300, ''],
  ] as const) {
    field().dispatchEvent(new Event(event))
    await pass(ms)
    expect(field().closest<HTMLElement>('.van-dialog')!.style.top).toBe(top)
  }
})

test('a link in the record is copied without a request', async () => {
  await startAs(MERCHANT, IN_NINGBO)
  const { url } = await openDetail(invoice('026', '0'))
  await tap('点击复制')
  expect([copied(), backend.sentTo(PASSBY)]).toEqual([[url], []])
})

// The query depends on the stored settings and on jsbh. In the second row the invoice number is
// filled and serialNo is empty; with '91~~A1' it is the other way round.
test.each([
  [{}, '661811300101', /id="FPCX".*<cxfs>1<\/cxfs><cxtj>\d+</s],
  [IN_NINGBO, '661811300101', /id="GETFPCX".*<fphm>\d+<.*<serialNo><\/serialNo><terminalType></s],
  [IN_NINGBO, '91~~A1', /id="GETFPCX".*<fphm><.*<serialNo>\d+<\/serialNo><terminalType>0</s],
])('a missing link is asked of the device (%#)', async (stored, jsbh, document) => {
  await startAs(MERCHANT, stored)
  const record = invoice('026', '0')
  const { url } = record
  // Changes the backend's own record, so the detail arrives without a link and the device has none
  // to give either, until url is put back below.
  await openDetail(Object.assign(record, { url: '', jsbh }))
  expect(await told('点击复制')).toBe('提示: 获取电票链接失败')
  expect(logged().at(-1)).toMatchObject({
    title: '获取电票链接失败',
    description: expect.stringContaining('returncode'),
  })
  // Blanks between tags are removed first, so the patterns don't depend on the layout of the XML.
  expect(lastTo(PASSBY)!.xml.replace(/>\s+</g, '><')).toMatch(document)

  backend.answer(PASSBY, { code: 500 })
  expect(await told('点击复制')).toBe('提示: 网络请求失败')
  backend.restore()
  record.url = url
  await tap('点击复制')
  await settled()
  const { SERVER_ENV } = await import('@/platform/configuration')
  // With the Ningbo settings the path of the link is kept and its host is replaced by the
  // configured one; otherwise the link is copied as it came.
  expect(copied()).toEqual([
    stored === IN_NINGBO ? SERVER_ENV.get('NINGBOINVOICEDOWNLOADHOST') + new URL(url).pathname : url,
  ])
})
