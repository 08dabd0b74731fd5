/*
 * Checks how askDevice sorts a reply into done, refused or lost. A reply has two layers, the JSON
 * of the relay and the XML of the device inside it, and only a readable returncode from the device
 * gives done or refused. Every other case in the table, down to a broken connection, resolves as
 * lost and does not throw.
 */
import { expect, test } from 'vitest'
import { askDevice } from '@/invoiceGateway/askDevice'
import { returnCode } from '@/invoiceGateway/returnCode'
import { backend, lost, settled } from '../world'

/**
 * The code is text here and a number in other rows; both count as success.
 */
const answer = (body: string) => ({ code: '0', xml: `<?xml version="1.0"?><business><body>${body}</body></business>` })
const UNREACHED = '网络请求失败'

test.each([
  ['success', answer('<returncode>0</returncode><a>1</a>'), { outcome: 'done', reply: { a: '1' } }],
  [
    'a refusal',
    answer('<returncode>9</returncode><returnmsg><![CDATA[查无数据<b>]]></returnmsg>'),
    { outcome: 'refused', text: returnCode.invoiceConfigPlatformQueryError('查无数据'), reply: { returncode: '9' } },
  ],
  ['a refusal without words', answer('<returncode>9</returncode>'), { outcome: 'refused', text: '网络请求异常' }],
  ['an empty body', answer(''), { outcome: 'lost', text: UNREACHED }],
  ['a failed relay', { code: 5, errmsg: '离线' }, { outcome: 'lost', text: UNREACHED, errmsg: '离线' }],
  ['another document', { code: 0, xml: '<html>502</html>' }, { outcome: 'lost', text: UNREACHED }],
  ['no XML', { code: 0, xml: 'Bad gateway' }, { outcome: 'lost', text: UNREACHED }],
  ['nothing to read', { code: 0 }, { outcome: 'lost', text: UNREACHED }],
  ['no JSON', 'Bad gateway', { outcome: 'lost', text: UNREACHED }],
  ['no connection', lost, { outcome: 'lost', text: UNREACHED }],
])('%s', async (_, reply, expected) => {
  backend.answer('/api/invoice/passby', reply)
  // Translates the device's message after markup is removed: '查无数据<b>' is looked up as '查无数据'.
  const words = { refused: returnCode.invoiceConfigPlatformQueryError }
  const log = { title: '查询失败', scene: 'app', sentAs: 'sent' }
  expect(await askDevice('<a/>', { words, log })).toMatchObject(expected)
  // The log entry is sent separately from the result, so it needs time to arrive before it is
  // counted.
  await settled()
  const logged = backend.sentTo('/logstores/korvel/track').map(({ fields }) => fields.__logs__[0])
  if (expected.outcome === 'done') expect(logged).toEqual([])
  else expect(logged).toMatchObject([{ title: '查询失败', service: '2', refer: '{"sceneEntry":"app","sent":"<a/>"}' }])
})

test('an answer can lie one level deeper', async () => {
  backend.answer(
    '/api/invoice/passby/account',
    answer('<returncode>7</returncode><output><returncode>0</returncode><n>2</n></output>'),
  )
  // With within set, the inner returncode 0 decides and the outer 7 is passed over. The reply
  // holds the fields of the inner element.
  const call = { route: 'accountPassby', within: 'output' } as const
  expect(await askDevice('<a/>', call)).toMatchObject({ outcome: 'done', reply: { returncode: '0', n: '2' } })
})
