/*
 * Checks that a named question reads alike whether it travels as an XML document through the
 * pass-through or as JSON to an endpoint of its own. The platform of the signed-in user picks the
 * route, so each test signs in first, asks, and then looks at the paths or fields the fake backend
 * received. Both forms of the reply are set up before each test with the same facts.
 */
import { beforeEach, expect, test } from 'vitest'
import { askTwin } from '@/invoice/gateway/askTwin'
import { asList } from '@/invoice/gateway/xml'
import { backend, signedInAs } from '../world'

const asDocument = (body: string) => ({
  code: 0,
  xml: `<?xml version="1.0"?><business><body><returncode>0</returncode>${body}</body></business>`,
})
const sent = () => backend.sent.map(({ path }) => path.replace('/api/', ''))
const signedInOn = (platform: string, tag = '') => signedInAs('13800000001', { platform, tag })

beforeEach(() => {
  localStorage.setItem('orginfo', '{"orgid":"77"}')
  // The JSON form names the date kpjzrq and the document names it kpjzsj; callers read kpjzsj in
  // both cases.
  backend.answer('*', {
    code: '0',
    spbm: [{ spbm: '1' }],
    qyxx: { dzdh: '灵桥路' },
    returndata: { kpjzrq: '20260415' },
  })
  backend.answer(
    '/api/invoice/passby',
    asDocument(
      '<spbm><group><spbm>1</spbm></group></spbm><dzdh>灵桥路</dzdh><kpjzsj>20260415</kpjzsj><sqslxx>0.03</sqslxx>',
    ),
  )
})

test.each([
  ['SPBM', '2', 'invoice/passby'],
  ['SPBM', '7', 'invoice/spbm'],
  ['QYXXCX', '2', 'invoice/passby'],
  ['QYXXCX', '11', 'invoice/qyxxcx'],
  ['JKSJCX', '2', 'invoice/passby'],
  ['JKSJCX', '1', 'invoice/jksjcx'],
  ['SKPXXCX', '7', 'invoice/passby'],
  ['SKPXXCX', '11', 'posPlat/queryDeviceInfo'],
  ['DQFPXX', '7', 'invoice/passby'],
  ['DQFPXX', '11', 'invoice/dqfpxx'],
] as const)('%s on platform %s goes to %s, and both forms read alike', async (name, platform, path) => {
  signedInOn(platform)
  const answer = await askTwin(name, { jsbh: 'J', fplxdm: '026' })
  expect(sent()).toEqual([path])
  if (answer.outcome !== 'done') throw new Error(answer.text)
  // A lone group in XML isn't a list by itself, so asList evens out the two forms.
  if (name === 'SPBM') expect(asList(answer.body.spbm.group)).toEqual([{ spbm: '1' }])
  if (name === 'QYXXCX') expect(answer.body.dzdh).toBe('灵桥路')
  if (name === 'JKSJCX') expect(answer.body.kpjzsj).toBe('20260415')
})

// Both cases give an empty body, but only platform 8 sends a request; on platform 2 with this tag
// nothing goes out.
test("who asks for rates: not the cloud platform's merchants, and the newer platforms learn none", async () => {
  signedInOn('2', 'rizi')
  expect(await askTwin('SQSLCX', {})).toEqual({ outcome: 'done', body: {} })
  expect(sent()).toEqual([])
  signedInOn('8')
  expect(await askTwin('SQSLCX', {})).toEqual({ outcome: 'done', body: {} })
  expect(sent()).toEqual(['invoice/sqslcx'])
})

test('the blank invoice is asked for without an organisation, except on a shared device', async () => {
  signedInOn('2')
  await askTwin('DQFPXX', {})
  localStorage.setItem('NB_USER_TYPE', '0')
  await askTwin('DQFPXX', {})
  // The organisation 77 is stored during both calls, yet the first sends it empty.
  expect(backend.sent.map(({ fields }) => fields.orgid)).toEqual(['', '77'])
})

// The words of a refusal may come as errmsg or errormsg, and of a list the first is shown. Code 0
// without any data counts as no connection.
test.each([
  [
    { code: 3, errmsg: ['设备不支持', '其他'] },
    { outcome: 'refused', text: '设备不支持' },
  ],
  [
    { code: 3, errormsg: '离线' },
    { outcome: 'refused', text: '离线' },
  ],
  [{ code: 0 }, { outcome: 'noConnection', text: '网络请求失败' }],
])('the JSON reply %j', async (reply, expected) => {
  signedInOn('1')
  backend.answer('/api/invoice/jksjcx', reply)
  expect(await askTwin('JKSJCX', {})).toMatchObject(expected)
})
