/*
 * Checks the monthly question to the tax device, whether each invoice type has been reported, and
 * the single report to the backend once the answer is yes for all types. queryCB asks the types
 * one after another, stores the answers in CBRecord and continues from there on a later resume.
 * The tests move the clock with resumeOn and compare the types asked with the reports sent. The
 * record belongs to one merchant and one device.
 */
import { beforeEach, expect, test } from 'vitest'
import { autoQueryCBResult } from '@/invoice/maintenance/reporting/autoQueryCBResult'
import { beginSession } from '@/session/session'
import { holdLoading, overlay } from '@/ui/overlay'
import { backend, deviceChosen, logged, lost, phone, settled, signedInAs, stored } from '../../world'
import { BY_DOCUMENT, deviceAnswers, documents, IN_JSON, PASSBY, refusal, setClock, startAs } from './helpers'

const REPORT = '/api/invoice/data/report'
/**
 * The type counts as reported when kpjzsj lies beyond the current month: in December 2026 the
 * 20270115 counts, while in January 2027 the same date does not.
 */
const REPORTED = { jqbh: 'J1', kpjzsj: '20270115', bsqsrq: '20261201', bszzrq: '20261231' }

function signIn(login: string, device = {}): void {
  signedInAs(login)
  deviceChosen(login, { fplxes: ['025', '026', '007'], ...device })
  beginSession()
}

/** Comes back from the background on this day, and gives the types that were asked and the number of reports. */
async function resumeOn(day: string) {
  setClock(day)
  // Emptied so that both results cover this resume alone. The array is cleared in place and not
  // replaced.
  backend.sent.length = 0
  await autoQueryCBResult.queryCB()
  await settled()
  return [documents('JKSJCX').map(({ fplxdm }) => fplxdm), backend.sentTo(REPORT).length]
}
const ALL = ['025', '026', '007']

beforeEach(() => {
  signIn(IN_JSON)
  deviceAnswers(({ fplxdm }) => ({ ...REPORTED, fplxdm }))
})

test('the app asks when it comes back, and sends neither report nor write-back to the device', async () => {
  // Drops the answers set before each test, so the simulated device replies by itself, here as not
  // reported.
  backend.restore()
  setClock('2026-12-15')
  await startAs(IN_JSON, { fplxes: ['026'] })
  phone.toForeground()
  await settled()
  expect(stored('CBRecord')).toEqual({
    '026': { jsbh: '661811300101', isCB: 0, cbrq: '20261215957', fplxdm: '026', reportrq: '' },
  })
  expect([...documents('SJCB'), ...documents('JKHC'), ...backend.sentTo(REPORT)]).toEqual([])
})

// The 15th in the test above still asks, the 16th doesn't. Without a type or a device there is
// nothing to ask, and the start time isn't even stored.
test.each([
  ['2026-12-16', {}],
  ['2026-12-03', { fplxes: [] }],
  ['2026-12-03', { device: '' }],
])('on %s with the device %j nothing happens', async (day, device) => {
  signIn(IN_JSON, device)
  expect(await resumeOn(day)).toEqual([[], 0])
  expect(stored('appStartTime')).toBeNull()
})

test('one report when all types are reported, and again next month', async () => {
  // Another screen's loading text is showing. The run in the background must neither replace nor
  // close it.
  const release = holdLoading('查询中')
  expect(await resumeOn('2026-12-03')).toEqual([ALL, 1])
  expect(overlay.text).toBe('查询中')
  release()
  expect(decodeURIComponent(backend.sentTo(REPORT)[0]!.body)).toMatch(
    /^token=\w+&jsbh=91330200MA2DEMO01X~~01&fplxdm\[]=025&fplxdm\[]=026&fplxdm\[]=007&sblx=0&czlx=&bspkl=&bsqsrq\[025]=20261201&.*&kpjzrq\[007]=20270115&unionMerchantId=1000101&/,
  )
  expect(await resumeOn('2026-12-04')).toEqual([[], 0])
  // The stored yes ends with the month, so all types are asked again; their old date no longer
  // counts and no report goes out.
  expect(await resumeOn('2027-01-01')).toEqual([ALL, 0])
  deviceAnswers(() => ({ ...REPORTED, kpjzsj: '20270215' }))
  // The answer would be yes by now, but the types were already asked on this day.
  expect(await resumeOn('2027-01-01')).toEqual([[], 0])
  expect(await resumeOn('2027-01-02')).toEqual([ALL, 1])
})

test('a failed question ends the run, and the next day asks what is left', async () => {
  deviceAnswers(({ fplxdm }) => (fplxdm === '026' ? refusal('设备忙') : REPORTED))
  // The types are asked in order and the refusal of 026 ends the run, so 007 isn't asked and
  // nothing is reported.
  expect(await resumeOn('2026-12-03')).toEqual([['025', '026'], 0])
  expect(logged()).toMatchObject([{ title: '发票抄报查询获取监控数据失败', description: '设备忙' }])
  backend.answer(PASSBY, { code: 500 })
  await resumeOn('2026-12-04')
  expect(logged()).toMatchObject([{ description: '网络请求异常' }])
  expect(await resumeOn('2026-12-04')).toEqual([[], 0])
  deviceAnswers(() => REPORTED)
  // The yes for 025 was kept from the first day, so two questions complete the set.
  expect(await resumeOn('2026-12-05')).toEqual([['026', '007'], 1])
})

test('after a lost question the next resume of the day asks again, but not beside it', async () => {
  // Holds the first question open, so that the resume below meets a run still under way. It must
  // not ask a second time beside it.
  const lose = backend.hold(PASSBY)
  backend.answer(PASSBY, lost)
  const run = resumeOn('2026-12-03')
  await settled()
  await autoQueryCBResult.queryCB()
  lose()
  expect(await run).toEqual([['025'], 0])
  // A lost connection, unlike a refusal by the device, isn't logged and doesn't use up the day.
  expect(logged()).toEqual([])
  deviceAnswers(({ fplxdm }) => (fplxdm === '026' ? lost() : REPORTED))
  expect(await resumeOn('2026-12-03')).toEqual([['025', '026'], 0])
  deviceAnswers(() => REPORTED)
  expect(await resumeOn('2026-12-03')).toEqual([['026', '007'], 1])
  expect(await resumeOn('2026-12-03')).toEqual([[], 0])
})

test('a failed report is sent again until it is accepted', async () => {
  backend.answer(REPORT, { code: 1, errmsg: '忙' })
  await resumeOn('2026-12-03')
  expect(logged()).toMatchObject([{ title: '上传抄报数据失败', description: '忙' }])
  const { body } = backend.sentTo(REPORT)[0]!
  backend.answer(REPORT, { code: '0' })
  // The failed report waits for the next day, and then goes out without a new question to the
  // device.
  expect(await resumeOn('2026-12-03')).toEqual([[], 0])
  expect(await resumeOn('2026-12-04')).toEqual([[], 1])
  // The repeated report is built from what was stored, so it equals the first byte for byte.
  expect(backend.sentTo(REPORT)[0]!.body).toBe(body)
  expect(await resumeOn('2026-12-05')).toEqual([[], 0])
})

test.each([
  [BY_DOCUMENT, { device: '91330200MA2DEMO01X~~01' }],
  [IN_JSON, { device: 'another' }],
])('%s with the device %j starts afresh on the same day', async (login, device) => {
  // Leaves a report waiting for the first merchant and device. The 0 at the end shows that it
  // isn't sent under the new ones, whose own types count as not reported.
  backend.fail(REPORT)
  await resumeOn('2026-12-03')
  signIn(login, device)
  deviceAnswers(() => ({ ...REPORTED, kpjzsj: '20261215' }))
  expect(await resumeOn('2026-12-03')).toEqual([ALL, 0])
})

test('the record of an older version counts', async () => {
  // In this record isCB is text and no merchant or device is named. The 1 must still spare 025,
  // while the 0 must not be taken for a yes.
  localStorage.setItem('CBRecord', JSON.stringify({ '025': { isCB: '1', kpjzrq: '20270115' }, '026': { isCB: '0' } }))
  expect(await resumeOn('2026-12-03')).toEqual([['026', '007'], 1])
})

test('an answer that arrives after a change of account is dropped', async () => {
  const release = backend.hold(PASSBY)
  const run = resumeOn('2026-12-03')
  await settled()
  // The account changes while the first question is open, so its answer belongs to the former
  // merchant. The run stops after 025 and stores nothing.
  signIn(BY_DOCUMENT)
  release()
  expect(await run).toEqual([['025'], 0])
  expect(stored('CBRecord')).toBeNull()
})
