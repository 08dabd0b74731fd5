/*
 * Follows the buyer part of the invoice form: a name is typed, picked from recent buyers or
 * scanned, and a second lookup then adds number, address and bank. The tests watch the form object
 * itself, which the screen changes in place. Most of them are about timing and ownership: an
 * answer may fill the form only while its buyer is still the current one, and details of a former
 * buyer must not pass to the next.
 */
import { expect, test } from 'vitest'
import { backend, fillIn, lastTo, logged, phone, seen, settled, tap, told } from '../../world'
import { CONTACT, documents, NAME, open, start, wait } from './entryScreen'

const SEARCH = '/api/invoice/enterprise/title'
const ACCOUNT = '/api/invoice/recent/account'
const [TRADER, SHIPPER] = ['宁波海川贸易有限公司', '宁波海川船务有限公司']
const ADDRESS = '宁波市江北区人民路 132 号 0574-87000021'

/**
 * Both companies contain 海川, so one search can offer either of them. The wait covers the second
 * that the search holds back.
 */
async function choose(name: string): Promise<void> {
  await fillIn({ [NAME]: '海川' })
  await wait(1000)
  await tap(name)
}
/**
 * The scanner's reply has to be in place before the tap that asks for it.
 */
async function scanned(text: string): Promise<void> {
  phone.answer('BarcodeScanner.scan', { text, cancelled: 0 })
  await tap('扫一扫')
}

test('a name is searched a second after the last key, and the choice is completed', async () => {
  await start()
  const form = await open()
  await fillIn({ [NAME]: '海' })
  // One millisecond short of the search. choose() then types again, which starts the second anew,
  // so 海 is not sent at all.
  await wait(999)
  await choose(TRADER)
  expect(backend.sentTo(SEARCH).map(({ fields }) => fields.key)).toEqual(['海川'])
  expect(form).toMatchObject({ ghdwmc: TRADER, ghdwsbh: '91330200MA2DEMO21K', ghdwdzdh: ADDRESS })
  expect(seen()).not.toContain(SHIPPER)
})

test('a tap on the name offers recent buyers; a roll invoice looks nothing up', async () => {
  await start()
  const form = await open({ fplxdm: '025' })
  // Clicks into the field without typing, since the recent buyers are offered on the tap alone.
  document.querySelector<HTMLElement>('.buyer input')!.click()
  await settled()
  await tap(TRADER)
  expect(form).toMatchObject({ ghdwmc: TRADER, ghdwdzdh: '' })
  expect(lastTo(ACCOUNT)).toBeUndefined()
})

test('in Ningbo the tax device knows the address', async () => {
  await start('13800000024')
  localStorage.setItem('orginfo', JSON.stringify({ orgid: '1304221336041001' }))
  const form = await open()
  await choose(TRADER)
  // The address comes from one FPTTLX document, and the address for accounts is not asked.
  expect([form.ghdwdzdh, documents('FPTTLX').length, lastTo(ACCOUNT)]).toEqual([ADDRESS, 1, undefined])
})

test('late answers for a former name or buyer are dropped', async () => {
  await start()
  const form = await open()
  const releaseSearch = backend.hold(SEARCH)
  await fillIn({ [NAME]: '云栖' })
  await wait(1000)
  // 海 hasn't waited its second yet, so a company shown after the release could come only from the
  // outdated answer for 云栖.
  await fillIn({ [NAME]: '海' })
  releaseSearch()
  await settled()
  expect(seen()).not.toContain('杭州云栖')

  // The same race one step later: the account details of the chosen buyer arrive when the name has
  // already been typed over.
  const releaseAccount = backend.hold(ACCOUNT)
  await choose(TRADER)
  await fillIn({ [NAME]: '个人' })
  releaseAccount()
  await settled()
  expect(form.ghdwdzdh).toBe('')
})

test("a refused lookup leaves what was typed, but nothing of the former buyer's", async () => {
  await start()
  const form = await open()
  await scanned(TRADER)
  // After a scan, address and telephone stand without the space that a choice from the list puts
  // between them.
  expect(form).toMatchObject({ ghdwmc: TRADER, ghdwdzdh: '宁波市江北区人民路 132 号0574-87000021' })
  await fillIn({ 请输入购货单位开户行及账号: '工商银行' })
  // A refusal clears the address that the former lookup had filled in, but keeps the bank because
  // it was typed by hand.
  backend.answer(ACCOUNT, { code: 1 })
  await choose(SHIPPER)
  expect(form).toMatchObject({ ghdwmc: SHIPPER, ghdwdzdh: '', ghdwyhzh: '工商银行' })

  // The text that outlasted the refusal doesn't outlast this choice, whose lookup is lost instead
  // of refused.
  backend.fail(ACCOUNT)
  await choose(TRADER)
  expect(form.ghdwyhzh).toBe('')
})

test('a failed search or scan is told and logged, a cancelled scan is not', async () => {
  await start()
  // Opened under the other state, which shows in the log as the sceneEntry.
  await open({}, 'invoiceIssued')
  await scanned('nobody')
  expect(await told()).toBe('提示: 解析二维码信息失败')
  expect(logged().pop()).toMatchObject({ title: '购货单位名称解析二维码失败', description: '解析二维码信息失败' })
  phone.answer('BarcodeScanner.scan', { cancelled: true })
  expect(await told('扫一扫')).toBe('')

  backend.fail(SEARCH)
  await fillIn({ [NAME]: '海川' })
  await wait(1000)
  expect(await told()).toBe('提示: 网络请求失败')
  expect(JSON.parse(logged().pop()!.refer!)).toEqual({ sceneEntry: 'InvoiceIssuedCtrl', ghdwmc: '海川' })
})

test.each([
  [{}, ''],
  [{ [CONTACT]: 'typed@example.com' }, 'typed@example.com'],
])("another buyer on a copy doesn't get the copied contact: %j", async (fields, sprsjh) => {
  await start()
  // The copied contact belongs to the copied buyer. It has to go with the first choice and stay
  // away with the second, while a typed one survives both.
  const form = await open({ copyInvoiceInfo: { ghdwmc: '云栖', sprsjh: '13900000000', groups: '[]' } })
  await fillIn(fields)
  for (const name of [TRADER, SHIPPER]) {
    await choose(name)
    expect(form).toMatchObject({ ghdwmc: name, sprsjh })
  }
})

// These replies do arrive, but report trouble under different keys or carry no list at all. They
// count as no result, not as a failure.
test.each([{ CODE: 500, msg: '限流' }, { code: 1, errmsg: '限流' }, { errmsg: '限流' }, {}])(
  'a search that answers %j shows nothing',
  async (reply) => {
    backend.answer(SEARCH, reply)
    await start()
    await open()
    await fillIn({ [NAME]: '海川' })
    await wait(1000)
    // Makes sure that the search really ran, since silence would otherwise prove nothing.
    expect(backend.sentTo(SEARCH)).toHaveLength(1)
    expect(seen()).not.toMatch(/网络请求失败|限流/)
  },
)
