/*
 * Exercises the tax device that the test world plays, since the other tests rely on its behaviour.
 * Requests go through `fetch`, either as documents by `ask` or as JSON operations by `post`, and
 * both reach the same goods, blank invoices and reports. The device keeps state, so the steps of a
 * test build on each other. Some work finishes just after time has passed, which the tests bring
 * about by moving a faked clock.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { readXml } from '@/invoiceGateway/documents/xml'
import { asList } from '@/services/backend/asList'
import { encodeForm } from '@/services/backend/formEncoding'
import { textOf } from '@/ui/text'
import { madeUpSecret } from '../../tools/settings.ts'
import { backend } from '../world'

type Reply = Record<string, any>

async function post(path: string, fields: object): Promise<Reply> {
  const headers = { 'Content-Type': 'application/x-www-form-urlencoded' }
  const response = await fetch(`${location.origin}/api${path}`, { method: 'POST', headers, body: encodeForm(fields) })
  return response.json()
}

/**
 * A reply with code 0 is unpacked to the body of its document; any other is handed on as it came.
 * Callers therefore look for `returncode` in an answer of the device, and for `code` when the
 * request itself was turned down.
 */
async function ask(xml: string): Promise<Reply> {
  const reply = await post('/invoice/passby', { xml })
  return reply.code === 0 ? readXml(reply.xml).business.body : reply
}

const jsbh = '91330200MA2DEMO03Y~~661811300301'
const seller = { jsbh, nsrsbh: '91330200MA2DEMO03Y', unionMerchantId: 800301 }
/**
 * The line is net: 100.00 at a rate of 0.13 gives 13.00 tax. The sale below carries the sum of
 * both, 113.00.
 */
const line = { spmc: '茶', spsl: '1', dj: '100.00', je: '100.00', se: '13.00', sl: '0.13' }
const sale = { ...seller, fplxdm: '026', kplx: '0', ghdwmc: '甲 & 乙', je: '113.00', se: '13.00', groups: [line] }

const later = (ms: number) => vi.setSystemTime(Date.now() + ms)
const issue = (more: object = {}) => post('/invoice/issueWithoutPos', { ...sale, ...more })
const look = async (fpqqlsh: string) => (await post('/invoice/detail', { fpqqlsh })).data
/**
 * Issues an invoice and looks at it three seconds later, when it is finished. Each call moves the
 * clock on for the rest of the test.
 */
const issued = async (more?: object) => {
  const { fpqqlsh } = await issue(more)
  later(3000)
  return look(fpqqlsh)
}

// Months count from zero, so 9 is October. The reporting periods and search ranges below are fixed
// to this day. Faking just `Date` leaves the timers running, so requests are answered as usual.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 9, 8, 10) }))

describe('goods codes', () => {
  const names = async () => asList((await ask(requestXml.SPBM({ jsbh }))).spbm?.group).map((it) => textOf(it.spmc))

  test('are added, changed, made the default and deleted, in XML and in JSON alike', async () => {
    const goods = {
      ...requestXml.getSPBMSZObj(),
      jsbh,
      czlx: 1,
      mc: '绿茶 <特级>',
      pid: '1030308010000000000',
      sl: '0.13',
    }
    expect(await ask(requestXml.SPBMSZXml(goods))).toMatchObject({ returncode: '0' })
    expect(await names()).toContain('绿茶 <特级>')
    // The same goods a second time are refused because of their name.
    expect(await ask(requestXml.SPBMSZXml(goods))).toMatchObject({ returnmsg: '该商品名称已存在商品编码' })
    expect(await ask(requestXml.SPBMSZXml({ ...goods, dj: '0.00' }))).toMatchObject({ returncode: '300000' })

    // The code is the 19 digits of `pid` followed by 02, which is also what the list returns as
    // `zxbm`.
    const bm = '103030801000000000002'
    // The change goes in as JSON, the default as a document, and the list is read as JSON again,
    // so the test fails if the two ways do not share one stock.
    await post('/invoice/spbmsz', { ...goods, czlx: 2, bm, mc: '红茶' })
    await ask(requestXml.SPBMMRZxml({ jsbh, bm }))
    const { code, spbm } = await post('/invoice/spbm', { jsbh })
    expect(code).toBe(0)
    // Comparing the whole filtered list also proves that there is exactly one default.
    expect(spbm.filter((it: Reply) => it.mrz === '1')).toMatchObject([{ spmc: '红茶', zxbm: '02' }])

    await ask(requestXml.SPBMSCXml({ jsbh, bm }))
    expect(await names()).not.toContain('红茶')
  })

  test('of one merchant are none of another', async () => {
    const device = backend.shop.taxDevices.find({ jsbh })!
    // Leaves one code. After the next removal the device answers with a refusal and not with an
    // empty list.
    device.goods.splice(1)
    expect(await names()).toHaveLength(1)
    device.goods.pop()
    expect(await ask(requestXml.SPBM({ jsbh }))).toMatchObject({ returnmsg: '该用户无可用商品编码' })
    // The other merchant's device still has its codes, so the two lists are not one shared array.
    expect((await post('/invoice/spbm', { jsbh: '661811300101' })).spbm).not.toHaveLength(0)
  })
})

describe('issuing', () => {
  // The number of the blank invoice that comes next for type 026.
  const current = async () => (await ask(requestXml.DQFPXX({ jsbh, fplxdm: '026' }))).dqfphm

  test('takes the blank invoices in their order, after a moment', async () => {
    const blank = await current()
    const { code, fpqqlsh } = await issue()
    expect(code).toBe(0)
    // Issued before the clock moves, so two invoices are under way at once and their numbers show
    // the order: the first gets the current blank, the second the one after it, and the next free
    // number is two further on.
    const second = await issue()
    // Until the time has passed the invoice has status 100 and no number.
    expect(await look(fpqqlsh)).toMatchObject({ status: '100', fphm: null })
    later(3000)
    const invoice = await look(fpqqlsh)
    expect(invoice).toMatchObject({ status: '0', fphm: blank, ghdwmc: '甲 & 乙', je: '113.00' })
    expect(JSON.parse(invoice.groups)).toEqual([line])
    expect(Number((await look(second.fpqqlsh)).fphm)).toBe(Number(blank) + 1)
    expect(Number(await current())).toBe(Number(blank) + 2)

    const { returndata } = await ask(requestXml.FPCXxml({ jsbh, fplxdm: '026', cxtj: fpqqlsh }))
    expect(returndata.kpxx.url).toContain(blank)
    expect(textOf((await ask(requestXml.SQYLJXml({ fpqqlsh }))).auth_url)).toContain(`order=${fpqqlsh}&`)
    // The face that the device returns is fed to the builder for print terminals, so the shape of
    // the one is tested against what the other reads. The single line must come out as a list.
    const face = await ask(requestXml.FPCXDZxml({ jsbh, fplxdm: '026', fpdm: invoice.fpdm, fphm: blank, fpqqlsh }))
    expect(requestXml.getZNPrintParam(face.kpxx).kpxx[0]).toMatchObject({
      hjje: '100.00',
      fyxm: [{ spmc: { __cdata: '茶' } }],
    })
  })

  test('fails when there are no blank invoices left', async () => {
    // The request itself is still accepted; the failure shows up in the invoice's status.
    backend.shop.taxDevices.find({ jsbh })!.blanks = []
    expect(await issued()).toMatchObject({ status: '1', errmsg: '00D103:发票已用完' })
    expect(await current()).toBeUndefined()
  })

  test('is held over the monthly limit until the merchant approves', async () => {
    const much = { ...sale, je: '100001.00' }
    expect(await post('/invoice/limit/check', much)).toEqual({ code: 20003 })
    const held = await issue(much)
    // Code 200 means held here, and both message fields carry the request number instead of a
    // text. That number is what the approval and the second attempt need.
    expect(held).toEqual({ code: 200, errmsg: held.errormsg, errormsg: expect.stringMatching(/^\d+$/) })
    expect(await look(held.errmsg)).toMatchObject({ status: '200' })
    const approval = `/api/invoice/operateExceeded?fpqqlsh=${held.errmsg}&operation=201`
    expect(await (await fetch(location.origin + approval)).json()).toEqual({ code: 0 })
    // The approval belongs to the request number, so the invoice is issued again under the same
    // one and keeps it.
    expect(await issued({ ...much, fpqqlsh: held.errmsg })).toMatchObject({ status: '0', fpqqlsh: held.errmsg })
    // With `checkQuato` 0 the amount goes through without an approval.
    expect(await issue({ ...much, checkQuato: 0 })).toMatchObject({ code: 0 })
    // Both limits at 0 let the same amount pass the check, so 0 means no limit and not that
    // nothing is allowed.
    await post('/invoice/limit/update', { ...seller, allInvoiceLimit: 0, quarterLimit: 0 })
    expect(await post('/invoice/limit/check', much)).toEqual({ code: 0 })
  })

  test('voids a paper invoice once, and the blank one that is next', async () => {
    const paper = await issued({ fplxdm: '007' })
    // Gives just the error message, so undefined stands for success.
    const discard = async (invoice: Reply) => (await post('/invoice/discard', { ...invoice, jsbh })).errmsg
    // The entries are evaluated one after the other, which makes the second call a repetition of
    // the first. The third is of type 026, an electronic invoice, and can't be voided.
    expect([await discard(paper), await discard(paper), await discard(await issued())]).toEqual([
      undefined,
      '该发票已作废',
      '电子发票无法作废',
    ])
    const blank = async () => {
      const { dqfpdm: fpdm, dqfphm: fphm } = await ask(requestXml.DQFPXX({ jsbh, fplxdm: '007' }))
      return { fplxdm: '007', fpdm, fphm }
    }
    const first = await blank()
    expect(await discard(first)).toBeUndefined()
    // Voiding the blank uses it up, so the next number moves to the front. The old one is then no
    // longer current and is refused.
    expect(Number((await blank()).fphm)).toBe(Number(first.fphm) + 1)
    expect(await discard(first)).toBe('只能作废当前空白发票')
  })

  test('a negative invoice uses up the one that it reverses', async () => {
    const { fpqqlsh, fpdm, fphm } = await issued()
    // The original is named by its code and number in `yfpdm` and `yfphm`. Its remaining amount
    // falls from 113.00 to 0.00, and it lists the request number of its reversal.
    const negative = await issued({ kplx: '1', je: '-113.00', se: '-13.00', yfpdm: fpdm, yfphm: fphm })
    expect(await look(fpqqlsh)).toMatchObject({ syfpje: '0.00', fsfp_ids: [negative.fpqqlsh] })
  })

  test('a pre-application is saved, a self-service invoice waits for its buyer', async () => {
    const { fpqqlsh } = await issue({ is_apply: '1' })
    expect(await look(fpqqlsh)).toMatchObject({ status: '101' })
    // The buyer is to complete this one, so the reply has a QR code containing the request number,
    // and the invoice waits in status 6.
    const code = await issue({ yhlx: 1 })
    expect(code.qrcode).toContain(code.fpqqlsh)
    expect(await look(code.fpqqlsh)).toMatchObject({ status: '6' })
    expect(await issue({ groups: [] })).toMatchObject({ code: -1 })
  })
})

test('last month is reported, written back, and then the next is due', async () => {
  const asked = { sblx: '1', jsbh, fplxdm: '026' }
  const due = await ask(requestXml.JKSJCXXml(asked))
  expect(due).toMatchObject({ bsqsrq: '20260901', bszzrq: '20260930', kpjzsj: '20261015' })
  // The question returns the deadline as `kpjzsj`, while the report expects it as `kpjzrq`.
  const report = { ...asked, ...due, kpjzrq: due.kpjzsj }
  // The report has to go out before the write-back, which completes it. After that the period and
  // the deadline move on by one month.
  await ask(requestXml.SJCBxml(report))
  expect(await ask(requestXml.JKHCxml(report))).toMatchObject({
    returncode: '0',
    returnmsg: expect.stringMatching(/成功/),
  })
  // Asked in JSON, the deadline itself is called `kpjzrq`.
  const { returndata } = await post('/invoice/jksjcx', asked)
  expect(returndata).toMatchObject({ bsqsrq: '20261001', bszzrq: '20261031', kpjzrq: '20261115' })
})

test('blank invoices are applied for, bought and entered', async () => {
  const application = { jsbh, fplxdm: '026', slsl: '50', slsj: '20261008100000' }
  const { slxh } = await ask(requestXml.olineApplyFPSL(application))
  const range = { jsbh, fplxdm: '026', slqssj: '20260908', sljzsj: '20261008' }
  expect((await ask(requestXml.olineApplyZTCX({ ...range, clzt: '0' }))).slxx._count).toBe('1')
  // After ten seconds the application has left the open ones, `clzt` 0, and is found among those
  // with `clzt` 1 under the number it was given.
  later(10_000)
  const { slxx } = await ask(requestXml.olineApplyZTCX({ ...range, clzt: '1' }))
  expect(slxx).toMatchObject({ _count: '1', group: { slxh, slsl: '50' } })
  expect((await ask(requestXml.olineApplyZTCX({ ...range, clzt: '0' }))).slxx._count).toBe('0')

  const left = async () => (await post('/invoice/gpxxcx', { jsbh, fplxdm: '026' })).data.zsyfs
  // Counted after the purchase but before the entry, so the increase of 50 is due to entering the
  // batch.
  const before = await left()
  // The last batch in the list is the one just bought.
  const batch = asList((await ask(requestXml.olineApplyTBCX({ jsbh }))).fpxl.group).pop()
  expect(await ask(requestXml.olineApplyGPLR({ ...batch, jsbh }))).toMatchObject({ returncode: '0' })
  expect(await left()).toBe(before + 50)
})

test('a red-letter sheet is found again by its date', async () => {
  const range = { jsbh, tkrq_q: '2026-10-08', tkrq_z: '2026-10-08' }
  // Nothing matches yet, and the list is missing altogether instead of being empty.
  expect((await ask(requestXml.HZXXBXZXML(range))).hzxxbxl).toBeUndefined()
  const sheet = { jsbh, tkrq: '2026-10-08', ghdwmc: '甲', hjje: -100, hjse: -13, groups: [line] }
  const { xxdbh } = await ask(requestXml.HZXXBSCXML(sheet))
  // The number returned as `xxdbh` on upload is found as `xxbbh` in the search. The total sent as
  // a number comes back as text.
  expect((await ask(requestXml.HZXXBXZXML(range))).hzxxbxl.group).toMatchObject({ xxbbh: xxdbh, hjje: '-100' })
})

test('the platform lists the server, its duplicate and the print terminal', async () => {
  const search = { type: 4, searchtype: 1, searchid: 800301, merchantid: 800301 }
  const { output } = await ask(requestXml.terminalmanageZxml(search))
  expect(output.returncode).toBe('0')
  expect(output.list.group.map((it: Reply) => it.devicetype)).toEqual(['0', '0', '9'])
  const [server] = output.list.group
  expect(`${server.nsrsbh}~~${server.skph}`).toBe(jsbh)
  // With search type 2 a single terminal is found, so `group` is an object here and not a list.
  expect((await ask(requestXml.terminalmanageZxml({ ...search, searchtype: 2 }))).output.list.group.kpddm).toBe('01')
})

test('a device refuses what it is told to, what it does not know, and what is no XML', async () => {
  // Refusals are kept by the id of the document. The JSON operation for the same question gives
  // the refusal as code 1, with the device's message in `errmsg`.
  backend.shop.taxDevices.refusals.SQSLCX = { returncode: '09D11F', returnmsg: '09D11F:超过离线开票限定时长' }
  expect(await ask(requestXml.SQSLCX({ jsbh }))).toMatchObject({ returncode: '09D11F' })
  expect(await post('/invoice/sqslcx', { jsbh })).toMatchObject({ code: 1, errmsg: '09D11F:超过离线开票限定时长' })
  expect(await ask(requestXml.SKPXXCX({ jsbh: '7~~7' }))).toMatchObject({ returnmsg: '00F101:税控盘不存在' })
  // The element `input` is left open, so the request fails before any device is asked, and `ask`
  // hands the reply on unparsed.
  expect(await ask('<business id="X"><body><input></body></business>')).toMatchObject({ code: 500 })
})

test('a password is reset with the code that went out', async () => {
  const sh = '91330200MA2DEMO03Y'
  await ask(requestXml.SENDMESSAGENINGBO(sh))
  // The code is read from the latest note, as its recipient would read it.
  const code = /验证码 (\d+)/.exec(backend.notes.pop()!)![1]!
  const reset = (typed: string) => ask(requestXml.CHANGEPWDNINGBO(sh, 1, typed, '', ''))
  // A wrong code does not use up the right one, which still works on the next line. Once it has
  // been used it is refused.
  expect((await reset('1')).returncode).toBe('1')
  expect((await reset(code)).returncode).toBe('0')
  expect((await reset(code)).returncode).toBe('1')
  const change = (old: string) => ask(requestXml.CHANGEPWDNINGBO(sh, 0, '', old, 'new'))
  // The reset has replaced the former password, so the old one no longer opens the change, while
  // the one set by the reset does.
  expect((await change('demo2026')).returncode).toBe('1')
  expect((await change(madeUpSecret('NINGBO_RESET_PASSWORD'))).returncode).toBe('0')
  // Shows that the change before it took effect: the new password is now accepted as the old one.
  expect((await change('new')).returncode).toBe('0')
})
