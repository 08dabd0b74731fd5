/*
 * Checks how the reply to a document sent to the tax device is sorted into done, refused,
 * notRelayed or noConnection, and which of these are logged. Each table row sets one reply on the
 * fake backend, then the same call is made and both its result and the log entries are compared.
 * The second test reads an answer that lies inside another element.
 */
import { expect, test } from 'vitest'
import { askDevice } from '@/invoice/gateway/askDevice'
import { returnCode } from '@/invoice/gateway/returnCode'
import { backend, lost, settled } from '../world'

/**
 * The code is the text '0' here and the number 0 in other rows; both count as relayed.
 */
const answer = (body: string) => ({ code: '0', xml: `<?xml version="1.0"?><business><body>${body}</body></business>` })
const UNREACHED = '网络请求失败'

// In the refusal row the device's words carry a tag, and the advice is built from 查无数据 without it.
test.each([
  ['success', answer('<returncode>0</returncode><a>1</a>'), { outcome: 'done', body: { a: '1' } }],
  [
    'a refusal',
    answer('<returncode>9</returncode><returnmsg><![CDATA[查无数据<b>]]></returnmsg>'),
    { outcome: 'refused', text: returnCode.invoiceConfigPlatformQueryError('查无数据'), body: { returncode: '9' } },
  ],
  ['a refusal without words', answer('<returncode>9</returncode>'), { outcome: 'refused', text: '网络请求异常' }],
  ['an empty body', answer(''), { outcome: 'refused', text: '网络请求异常' }],
  ['a failed relay', { code: 5, errmsg: '离线' }, { outcome: 'notRelayed', text: UNREACHED, errmsg: '离线' }],
  ['another document', { code: 0, xml: '<html>502</html>' }, { outcome: 'noConnection', text: UNREACHED }],
  ['no XML', { code: 0, xml: 'Bad gateway' }, { outcome: 'noConnection', text: UNREACHED }],
  ['nothing to read', { code: 0 }, { outcome: 'noConnection', text: UNREACHED }],
  ['no JSON', 'Bad gateway', { outcome: 'notRelayed', text: UNREACHED }],
  ['no connection', lost, { outcome: 'noConnection', text: UNREACHED }],
])('%s', async (_, reply, expected) => {
  backend.answer('/api/invoice/passby', reply)
  const advise = returnCode.invoiceConfigPlatformQueryError
  const refer = (sent: string) => ({ sceneEntry: 'app', sent })
  expect(await askDevice('<a/>', { advise, logTitle: '查询失败', refer })).toMatchObject(expected)
  await settled()
  // Read only after everything has settled, or an entry still on its way would look like none.
  const logged = backend.sentTo('/logstores/korvel/track').map(({ fields }) => fields.__logs__[0])
  if (expected.outcome === 'done') expect(logged).toEqual([])
  else expect(logged).toMatchObject([{ title: '查询失败', service: '2', refer: '{"sceneEntry":"app","sent":"<a/>"}' }])
})

test('an answer can lie one level deeper', async () => {
  backend.answer(
    '/api/invoice/passby/account',
    answer('<returncode>7</returncode><output><returncode>0</returncode><n>2</n></output>'),
  )
  // The inner returncode decides: the outer 7 would be a refusal, the inner 0 makes it done.
  const call = { route: 'accountPassby', within: 'output' } as const
  expect(await askDevice('<a/>', call)).toEqual({ outcome: 'done', body: { returncode: '0', n: '2' } })
})
