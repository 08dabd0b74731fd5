/*
 * Checks how a question to the tax device travels as an XML document or as JSON, and how the
 * replies to both forms are sorted into outcomes. `askTwin` goes by the platform and tag of the
 * signed-in merchant, so a test signs in first and then compares the answers and the request
 * paths. `askBackEnd` is given operations of `InvoiceService` and must read success, refusal and
 * loss out of differently shaped replies. The log `backend.sent` and the entries in `localStorage`
 * are shared by the steps of a test, so the order of sign-in, question and reading the log
 * matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askTwin, type TwinReply } from '@/invoiceGateway/askTwin'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { asList } from '@/services/backend/asList'
import { textOf } from '@/ui/text'
import { backend, signedInAs } from '../world'

/**
 * Reading the log also empties it through `splice`, so a second call in the same test sees just
 * the requests sent since the first.
 */
const sent = () => backend.sent.splice(0).map(({ path }) => path.replace('/api/', ''))
const signedInOn = (platform: string, tag = '') => signedInAs('13800000001', { platform, tag })

type Name = Parameters<typeof askTwin>[0]
/**
 * Every question gets the same record, which holds more fields than a single question needs. An
 * outcome other than `done` is thrown under its name, so a failing test shows what happened
 * instead of breaking later on a missing reply.
 */
async function ask(name: Name) {
  const answer = await askTwin(name, {
    jsbh: '661811300101',
    nsrsbh: '661811300101',
    fplxdm: '026',
    qsrq: '20000101',
    zzrq: '29990101',
    cxtj: '2000010129990101',
  })
  if (answer.outcome !== 'done') throw new Error(answer.outcome)
  return answer.reply
}

// The blank invoice test below expects this 77 to turn up as `orgid`.
beforeEach(() => localStorage.setItem('orginfo', '{"orgid":"77"}'))

// Each reader boils a reply down to one string, so that both forms can be compared although single
// elements, lists and text nodes may be shaped differently. The SKPXXCX reader returns a constant,
// so that row checks that both questions succeed and which paths they take, not what the replies
// hold.
test.each<[Name, string, string, (body: any) => string, RegExp]>([
  [
    'SPBM',
    '7',
    'invoice/spbm',
    ({ spbm }) =>
      asList(spbm.group)
        .map(({ spmc }) => textOf(spmc))
        .join(),
    /矿泉水,/,
  ],
  ['QYXXCX', '11', 'invoice/qyxxcx', ({ dzdh, yhzh }) => dzdh + yhzh, /^宁波市.*工商银行/],
  ['JKSJCX', '1', 'invoice/jksjcx', ({ fplxdm, kpjzsj }) => fplxdm + kpjzsj, /^026\d{8}/],
  ['DQFPXX', '11', 'invoice/dqfpxx', ({ dqfpdm, dqfphm }) => dqfpdm + dqfphm, /^\d{20}$/],
  ['TJXXCX', '7', 'invoice/tjxxcx', ({ tjxx }) => tjxx.group.zsfpfs, /^[1-9]/],
  ['HQSCBZYQBZ', '8', 'invoice/hqscbzyqbz', ({ returndata }) => asList(returndata.fpxx.group)[0]!.fphm, /^\d{8}$/],
  ['SKPXXCX', '11', 'posPlat/queryDeviceInfo', () => 'online', /./],
])('%s: the document and, on platform %s, the JSON to %s read alike', async (name, platform, path, read, expected) => {
  // Platform 2 asks by document, and its reading is the yardstick for the JSON reply.
  signedInOn('2')
  const told = read(await ask(name))
  // Without this pattern two readings that are equally empty would pass as alike.
  expect(told).toMatch(expected)
  signedInOn(platform)
  expect(read(await ask(name))).toBe(told)
  // The order counts: first the document to `passby`, then the JSON path of the row.
  expect(sent()).toEqual(['invoice/passby', path])
})

test('only one platform asks for its device and its blank invoices in JSON', async () => {
  // Platform 7 asks for goods codes in JSON in the table above, yet both of these questions go out
  // as documents.
  signedInOn('7')
  await ask('SKPXXCX')
  await ask('DQFPXX')
  expect(sent()).toEqual(['invoice/passby', 'invoice/passby'])
})

test("who asks for rates: not the cloud platform's merchants, and the newer platforms learn none", async () => {
  // The `?.` keeps a reply without `sqslxx` from throwing here, so that it can be counted as no
  // rates.
  const rates = async () => asList(((await ask('SQSLCX')) as TwinReply<'SQSLCX'>).sqslxx?.group).length
  signedInOn('2')
  expect(await rates()).toBeGreaterThan(1)
  signedInOn('8')
  expect(await rates()).toBe(0)
  expect(sent()).toEqual(['invoice/passby', 'invoice/sqslcx'])
  // The same platform 2 that learnt rates above drops the question once the tag is set. Dropped
  // means that no request leaves, which the empty log at the end confirms.
  signedInOn('2', 'rizi')
  expect(await askTwin('SQSLCX', { jsbh: 'J', fplxdm: '026' })).toEqual({ outcome: 'dropped' })
  signedInOn('11')
  // Demanding the document form does not get round the drop on platform 11.
  expect(await askTwin('SQSLCX', { jsbh: 'J', fplxdm: '026' }, { form: 'document' })).toEqual({ outcome: 'dropped' })
  expect(sent()).toEqual([])
})

test('the blank invoice is asked for without an organisation, except on a shared device', async () => {
  signedInOn('2')
  await ask('DQFPXX')
  // A stored user type of 0 makes the second request carry the organisation. The first went out
  // with an empty `orgid` although `orginfo` was there.
  localStorage.setItem('NB_USER_TYPE', '0')
  await ask('DQFPXX')
  expect(backend.sent.map(({ fields }) => fields.orgid)).toEqual(['', '77'])
})

// A refusal shows the first entry of a list of messages, or `errormsg` where `errmsg` is missing.
// Code 0 without the expected content counts as lost for JKSJCX but as an empty list for SPBM. For
// SQYLJ the error stays in `errmsg`, while the text shown is the general one.
test.each([
  ['JKSJCX', { code: 3, errmsg: ['设备不支持', '其他'] }, { outcome: 'refused', text: '设备不支持' }],
  ['JKSJCX', { code: 3, errormsg: '离线' }, { outcome: 'refused', text: '离线' }],
  ['JKSJCX', { code: 0 }, { outcome: 'lost', text: '网络请求失败' }],
  ['SQYLJ', { code: 3, errmsg: 'E_AUTH' }, { outcome: 'lost', text: '网络请求失败', errmsg: 'E_AUTH' }],
  ['SPBM', { code: 0 }, { outcome: 'done', reply: { spbm: {} } }],
] as const)('%s answered with %j', async (name, reply, expected) => {
  signedInOn('1')
  backend.answer('*', reply)
  expect(await askTwin(name, {} as never)).toMatchObject(expected)
})

test('the caller can fix the form, and the card link names its source in both', async () => {
  // On platform 1 the card link goes out as JSON by default, so the second call has to force the
  // document. The log then holds one request of each form, in that order.
  signedInOn('1')
  await askTwin('SQYLJ', { fpqqlsh: 'F1', jshj: '1.00', kprq: '' })
  await askTwin('SQYLJ', { fpqqlsh: 'F1', jshj: '1.00', kprq: '' }, { form: 'document' })
  const [json, document] = backend.sent.map(({ fields }) => fields)
  expect(json).toMatchObject({ source: 'app', type: '2' })
  expect(document!.xml).toMatch(/<source>app<.*<type>2</)
})

// The field that decides differs by operation: `CODE` 200, `returncode` '0' or `code` 0. Where
// setWLGPLR gets both fields, `returncode` wins: code 1 with returncode '0' is done, code 0 with
// returncode 1 is refused. A `returncode` that is an object can't be judged and counts as lost, as
// does a page of HTML. For queryDeviceInfo `msg` is shown before `errmsg`.
test.each([
  ['queryNameNew', { CODE: 200 }, { outcome: 'done' }],
  ['getWLGPCX', { returncode: '0' }, { outcome: 'done' }],
  ['getWLGPCX', { returncode: 1, returnmsg: '无' }, { outcome: 'refused', text: '无' }],
  ['setWLGPLR', { code: 0 }, { outcome: 'done' }],
  ['setWLGPLR', { code: 1, returncode: '0' }, { outcome: 'done' }],
  ['setWLGPLR', { code: 0, returncode: 1, returnmsg: '已录入' }, { outcome: 'refused', text: '已录入' }],
  ['setWLGPLR', { code: 0, returncode: {} }, { outcome: 'lost' }],
  ['queryDeviceInfo', { code: 1, errmsg: '乙', msg: '甲' }, { outcome: 'refused', text: '甲' }],
  ['applyInvoiceStateSync', { code: 1 }, { outcome: 'refused' }],
  ['invoice', '<html>busy</html>', { outcome: 'lost' }],
] as const)('%s answered with %j', async (name, reply, expected) => {
  backend.answer('*', reply)
  // The operations take different parameters, so the cast lets one test call them all with an
  // empty record.
  const operation = InvoiceService[name] as (given: any) => Promise<object>
  expect(await askBackEnd(operation, {})).toMatchObject(expected)
})
