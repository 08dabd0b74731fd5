/*
 * Checks that a sale yields a single invoice even when requests or replies get lost between the
 * screen and the simulated back end. The first half replays every road in ROADS with faults from
 * FAULTS: breakNetwork() wraps backend.handle, insist() taps like a stubborn user, and attempt()
 * compares what the device holds afterwards. The other tests fix single replies and check which
 * question or result the next tap brings. They share one mutable backend, so a prepared reply
 * stays in force until it is replaced or backend.restore() is called, and startAs() has to run
 * before a form is opened.
 */
import { describe, expect, test } from 'vitest'
import type { Fields } from '../../../simulator/backend/fields.ts'
import { backend, lastTo, logged, openScreen, seen, settled, tap } from '../../world'
import {
  answer,
  APPROVE,
  confirmForm,
  DELETE,
  device,
  EMPLOYEE,
  form,
  IN_NINGBO,
  ISSUE,
  ISSUE_NOW,
  learnReducedRate,
  LIMIT,
  line,
  MAYBE_ISSUED,
  MERCHANT,
  NINGBO,
  NOTICE,
  OVER_LIMIT,
  pass,
  polls,
  QUERY,
  REDUCED_RATE,
  startAs,
  storedInvoice,
  tapAndWait,
  waitOut,
  watchDevice,
} from './confirming'

const UNKNOWN = '提示: 上次开票结果未知，发票可能已开具，请先在“发票查询”中核对。是否仍要开票？'
/**
 * Paths outside this list pass through breakNetwork() uncounted and unbroken, so a place such as
 * `from` = 2 means the third request among these six paths.
 */
const STEPS = [NOTICE, LIMIT, DELETE, ISSUE, APPROVE, QUERY]

/**
 * The first fault never calls `deliver`, so the back end knows nothing of the request. The other
 * two deliver it first: the back end has acted, yet the app sees an error or a body that is not
 * JSON. To the app both cases can look the same, which is why it has to ask before issuing again.
 */
const FAULTS = {
  'the request is lost': () => Promise.reject(new TypeError('Failed to fetch')),
  'the reply is lost': (deliver: () => Promise<Response>) =>
    deliver().then(() => Promise.reject(new TypeError('Failed to fetch'))),
  'the reply is a Wi-Fi login page': (deliver: () => Promise<Response>) =>
    deliver().then(() => new Response('<html>请登录</html>')),
}

/** Breaks `count` requests of the issue in a row, from the one at place `from`, and counts what the back end accepts. */
function breakNetwork(fault: keyof typeof FAULTS, from: number, count: number) {
  // Kept so that mend() can put it back. Without that, the next attempt would wrap the already
  // broken handler and count its steps twice.
  const { handle } = backend
  const network = { steps: 0, acceptedOrRefused: 0, mend: () => void (backend.handle = handle) }
  backend.handle = (request) => {
    const path = new URL(request.url).pathname
    if (!STEPS.includes(path)) return handle(request)
    const deliver = async () => {
      const response = await handle(request)
      // Reads a clone because a response body can be read once, and the app still needs it. A
      // reply of code 200 is left out of the count, so a sale that gets one may send a further
      // issue request without breaking the limit of one.
      if (path === ISSUE && (await response.clone().json()).code !== 200) network.acceptedOrRefused++
      return response
    }
    // The place is taken before delivery and also for broken requests. With `from` 1 and `count`
    // 2, places 1 and 2 fail while 0 and 3 go through.
    const at = network.steps++
    return at >= from && at < from + count ? FAULTS[fault](deliver) : deliver()
  }
  return network
}

interface Road {
  login: string
  stored?: Record<string, unknown>
  /** Of the one invoice at the end. */
  status: string
  /** Opens the screen, and gives the button: a tap on it is false once it is gone. */
  open: () => Promise<() => Promise<boolean>>
}

/**
 * Yields true after a tap and false without tapping when the text is no longer on the screen,
 * which is how insist() learns that the sale has ended.
 */
const button = (text: string) => async () => seen().includes(text) && (await tapAndWait(text), true)

/**
 * Takes a function rather than a form, so each opening builds its own one and no attempt inherits
 * what an earlier one changed in it.
 */
const confirming =
  (make: () => ReturnType<typeof form>, text = ISSUE_NOW, mode = {}): Road['open'] =>
  () =>
    confirmForm(make(), mode).then(() => button(text))

/**
 * The stored pre-application is created when the road is opened, and its serial number goes into
 * the form as fpslh. Each attempt therefore edits a record of its own.
 */
const editing = (status: string) =>
  confirming(() => form({ fplxdm: '007', fpslh: storedInvoice(status).fpqqlsh, status, bz: '新' }), '保 存', {
    isEditInvoice: true,
  })

/**
 * These two flows have no confirmation form, so the road calls the function itself and imitates a
 * button that lasts as long as the record keeps its first status.
 */
const stored =
  (name: 'reissueInvoice' | 'issueHeldInvoice', status: string): Road['open'] =>
  async () => {
    const issue = (await import('@/invoice/issue/flow/issueRecord'))[name]
    const { fpqqlsh, fplxdm, je, unionMerchantId } = storedInvoice(status)
    // Replaced by the record that the flow hands to its callback. Once that has another status,
    // for example '0' after '1', the next tap returns false.
    let shown: Fields = { status }
    return async () => {
      if (shown.status !== status) return false
      const request = { fpqqlsh, fplxdm, je, unionMerchantId, bz: '新', groups: [line()] }
      // The promise is not awaited: waitOut() decides when the tap is over, and insist() then
      // answers whatever popup was left open.
      void issue(request, (record) => (shown = record))
      await waitOut()
      return true
    }
  }

const ROADS: Record<string, Road> = {
  'a sale': { login: MERCHANT, status: '0', open: confirming(() => form({ bz: '新' })) },
  "an employee's sale": { login: EMPLOYEE, status: '0', open: confirming(() => form({ bz: '新' })) },
  'a sale at the reduced rate': {
    login: REDUCED_RATE,
    status: '0',
    // The rate has to be learned before the form opens, so confirming() is passed on as the next
    // step of the promise instead of being called first.
    open: () => learnReducedRate().then(confirming(() => form({ bz: '新' }))),
  },
  'a sale that is held and approved': {
    login: MERCHANT,
    status: '0',
    open: confirming(() => form({ bz: '新', groups: [line({ spmc: '测试超限' })] })),
  },
  'a self-service invoice': {
    login: MERCHANT,
    status: '6',
    open: confirming(() => form({ bz: '新' }), '生成自助开票二维码', { isCodeInvoice: true }),
  },
  'an edited pre-application': { login: NINGBO, stored: IN_NINGBO, status: '101', open: editing('101') },
  'an edited void pre-application': { login: NINGBO, stored: IN_NINGBO, status: '101', open: editing('102') },
  'a failed invoice that is issued again': { login: MERCHANT, status: '0', open: stored('reissueInvoice', '1') },
  'an approved invoice': { login: MERCHANT, status: '0', open: stored('issueHeldInvoice', '201') },
}

/** Taps until the button is gone, agrees to the notice and the limit, and stops at a warning of a second invoice. */
async function insist(tapButton: () => Promise<boolean>): Promise<'ended' | 'warned' | 'stuck'> {
  // Answers every popup after each tap, the latest opened first, before it taps again. Six taps
  // without an end count as 'stuck', which the caller treats as a failure.
  const { popups } = await import('@/ui/popups')
  for (let taps = 0; taps < 6; taps++) {
    if (!(await tapButton())) return 'ended'
    for (let open; (open = popups.filter((popup) => popup.open).pop());) {
      // Only the limit and the notice are agreed to. Everything else is declined, including the
      // question about an unknown result, so a second invoice can never be blamed on the user's
      // consent.
      const said = await answer(/限额|国务院/.test(open.message))
      if (said === UNKNOWN) return 'warned'
    }
    await pass(400)
  }
  return 'stuck'
}

describe.each(Object.entries(ROADS))('%s', (_name, road) => {
  // One login serves all attempts, so invoices pile up on the device, and each attempt compares
  // only what was added since its own start. The long timeout covers three faults at each step,
  // broken once and twice: with 4 steps that is 24 attempts after the first.
  test('makes one invoice at most, at whichever step the network is lost', { timeout: 120_000 }, async () => {
    await startAs(road.login, road.stored)

    async function attempt(fault: keyof typeof FAULTS, from: number, count: number): Promise<number> {
      const newInvoices = watchDevice()
      const tapButton = await road.open()
      // Installed after the screen is open, so requests made while opening it are neither broken
      // nor counted as steps.
      const network = breakNetwork(fault, from, count)
      const end = await insist(tapButton)
      network.mend()

      // Roads that need a stored invoice create it in road.open(), after watchDevice() has begun,
      // so it would show up as new. The remark '新' is given to the sale itself and tells the two
      // apart.
      const statuses = newInvoices()
        .filter(({ bz }) => bz === '新')
        .map(({ status }) => status)
      const story = `${fault} at step ${from}, ${count} times`
      // Holds for both ends: even a sale that stops at the warning may have sent one request that
      // the back end took.
      expect(network.acceptedOrRefused, story).toBeLessThanOrEqual(1)
      // After a warning there may be no invoice (the request was lost) or one (the reply was
      // lost). Without a warning there must be exactly one, in the status of the road.
      if (end === 'warned') expect(statuses.length, story).toBeLessThanOrEqual(1)
      else expect({ end, statuses }, story).toEqual({ end: 'ended', statuses: [road.status] })
      // A warning is left for the next form only after an end that nobody has seen.
      if (end === 'warned') localStorage.removeItem('unsettledRequests')
      return network.steps
    }

    // A dry run: no place reaches Infinity, so nothing breaks, and the result is the number of
    // steps an undisturbed sale takes. The loops below rely on it to reach each step.
    const steps = await attempt('the reply is lost', Infinity, 0)
    expect(steps).toBeGreaterThan(1)
    // A count of 2 also breaks the request that follows the first loss, often the retry or the
    // query that should clear it up. Starting at the last step, the second break can hit only a
    // request that the first one caused.
    for (const fault of Object.keys(FAULTS) as (keyof typeof FAULTS)[])
      for (let from = 0; from < steps; from++) for (const count of [1, 2]) await attempt(fault, from, count)
  })
})

describe('the tap after a lost query', () => {
  // Leaves the form with one limit check and one issue sent and the result unknown. The tests
  // below count from there, so [1, 1] means that their own tap sent neither.
  async function loseQuery(): Promise<string> {
    await startAs(MERCHANT)
    await confirmForm(form({ fplxdm: '025' }))
    backend.fail(QUERY)
    await tapAndWait()
    expect(await answer()).toBe(MAYBE_ISSUED)
    return lastTo(QUERY)!.fpqqlsh
  }

  // The tap queries the known serial number first. A finished, saved, pending or held invoice is
  // reported as such, with the status accepted as a number too, while '3' and '7' settle nothing
  // and lead to the question.
  test.each([
    ['0', '提示: 开票成功'],
    [4, '提示: 开票成功'],
    ['101', '提示: 开票预申请保存成功'],
    ['100', '提示: 开票结果查询中，稍后请去开票详情中查看开票结果'],
    ['200', OVER_LIMIT],
    ['3', UNKNOWN],
    ['7', UNKNOWN],
  ])('sends nothing at status %s', async (status, said) => {
    await loseQuery()
    polls(status)
    await tapAndWait()
    expect(await answer(false)).toBe(said)
    expect([backend.sentTo(ISSUE).length, backend.sentTo(LIMIT).length]).toEqual([1, 1])
  })

  // These statuses mean that no valid invoice came of the first try, so the tap starts over: a
  // second limit check, and a request without the old serial number.
  test.each(['1', '5', '8', '102', '202'])('checks the limit and issues anew at status %s', async (status) => {
    await loseQuery()
    polls(status)
    await tap(ISSUE_NOW)
    expect([backend.sentTo(ISSUE).length, backend.sentTo(LIMIT).length]).toEqual([2, 2])
    expect(lastTo(ISSUE)).not.toHaveProperty('fpqqlsh')
  })

  // Status '201' is the exception: the invoice exists and waits to be issued, so the request has
  // to carry its number. A request without it would create another invoice. The limit is not
  // checked again.
  test('sends an approved invoice under its serial number', async () => {
    const fpqqlsh = await loseQuery()
    polls('201')
    await tap(ISSUE_NOW)
    expect(lastTo(ISSUE)).toMatchObject({ fpqqlsh })
    expect(backend.sentTo(LIMIT)).toHaveLength(1)
  })

  // An empty, refused or unreadable answer says nothing about the invoice, so it must not pass for
  // a failure that allows a new issue.
  test.each([{ code: 0, data: null }, { code: 1, errmsg: '繁忙' }, '<html>'])(
    'asks at the answer %j, and issues only when told to',
    async (reply) => {
      await loseQuery()
      backend.answer(QUERY, reply)
      await tapAndWait()
      expect(await answer(false)).toBe(UNKNOWN)
      expect(backend.sentTo(ISSUE)).toHaveLength(1)
      // The same question comes up again and is agreed to this time, which raises the number of
      // issue requests from 1 to 2.
      await tapAndWait()
      await answer()
      expect(backend.sentTo(ISSUE)).toHaveLength(2)
    },
  )
})

// None of these replies carries a serial number, so there is nothing to query later. The second
// tap can only ask, and declining keeps the count at one request.
test.each([
  { code: 1, errmsg: '获取操作结果失败，请调用相应接口查询当前操作结果或稍后查询' },
  { code: 0 },
  { code: 200 },
  {},
])('the issue reply %j counts as lost', async (reply) => {
  await startAs(MERCHANT)
  await confirmForm()
  backend.answer(ISSUE, reply)
  await tapAndWait()
  expect(await answer()).toBe(MAYBE_ISSUED)
  await tapAndWait()
  expect(await answer(false)).toBe(UNKNOWN)
  expect(backend.sentTo(ISSUE)).toHaveLength(1)
})

// A missing or empty status means that the invoice is still pending, whereas a refused query
// leaves the result unknown. Neither may be told as a failed invoice.
test.each([
  [{ code: 0, data: { fpqqlsh: '1' } }, '提示: 开票结果查询中，稍后请去开票详情中查看开票结果'],
  [{ code: 0, data: { fpqqlsh: '1', status: '' } }, '提示: 开票结果查询中，稍后请去开票详情中查看开票结果'],
  [{ code: 1, errmsg: '繁忙' }, MAYBE_ISSUED],
])('the poll reply %j is no failure of the invoice', async (reply, said) => {
  await startAs(MERCHANT)
  await confirmForm()
  backend.answer(QUERY, reply)
  await tapAndWait()
  expect(await answer()).toBe(said)
})

describe('an invoice of status 1 that only has no result yet', () => {
  const errmsg = '获取操作结果失败，请调用相应接口查询当前操作结果或稍后查询'

  // With another message status '1' allows a new issue, but this text only says that no result is
  // there yet. It has to be recognised as a plain string and inside `__cdata`, and is logged as
  // plain text in both cases.
  test.each([errmsg, { __cdata: errmsg }])(
    'is told and logged as unknown, and the next tap asks first: %j',
    async (text) => {
      await startAs(MERCHANT)
      await confirmForm(form({ fplxdm: '025' }))
      polls('1', { errmsg: text })
      await tapAndWait()
      expect(await answer()).toBe(MAYBE_ISSUED)
      expect(logged()).toMatchObject([{ title: '开票失败', description: errmsg }])
      await tapAndWait()
      expect(await answer(false)).toBe(UNKNOWN)
      polls('0')
      await tapAndWait()
      expect(await answer()).toBe('提示: 开票成功')
      expect(backend.sentTo(ISSUE)).toHaveLength(1)
    },
  )

  // The detail screen offers to issue this invoice again, but having looked at it does not settle
  // the result. The next form is a different one, hence the question names the earlier sale
  // instead of using the wording of UNKNOWN.
  test('still brings a question to the next form after its detail was opened', async () => {
    await startAs(MERCHANT)
    await confirmForm()
    polls('1', { errmsg })
    await tapAndWait()
    await answer()
    await openScreen('invoiceDetailsView', { fpqqlsh: lastTo(QUERY)!.fpqqlsh })
    await pass(400)
    expect(seen()).toContain('重新开具')
    await confirmForm()
    await tapAndWait()
    expect(await answer(false)).toContain('合计：100.00元）可能已开具，请先在“发票查询”中核对。是否仍要开具这一张？')
    expect(backend.sentTo(ISSUE)).toHaveLength(1)
  })
})

// The reply is a refusal by its code, yet its serial number must be kept. The second tap queries
// it and finds the stored invoice of status '0', so success is told without a second request.
test('a serial number that comes with "no result" is followed up', async () => {
  await startAs(MERCHANT)
  await confirmForm(form({ fplxdm: '025' }))
  backend.answer(ISSUE, { code: 1, errmsg: '获取操作结果失败', fpqqlsh: storedInvoice('0').fpqqlsh })
  await tapAndWait()
  expect(await answer()).toBe(MAYBE_ISSUED)
  await tapAndWait()
  expect(await answer()).toBe('提示: 开票成功')
  expect(backend.sentTo(ISSUE)).toHaveLength(1)
})

// The refusal concerns the second request alone. The first may still have made an invoice, so the
// third tap has to ask again.
test('a refusal of the second try does not make the first one forgotten', async () => {
  await startAs(MERCHANT)
  await confirmForm()
  backend.fail(ISSUE)
  await tapAndWait()
  await answer()
  backend.answer(ISSUE, { code: 1, errmsg: '税控盘被占用' })
  await tapAndWait()
  expect([await answer(), await answer()]).toEqual([UNKNOWN, '提示: 税控盘被占用'])
  await tapAndWait()
  expect(await answer(false)).toBe(UNKNOWN)
})

// Five taps, two with the limit check held, two with the issue held and one afterwards, must add
// up to one invoice.
test('taps on a button that is still waiting send nothing', async () => {
  await startAs(MERCHANT)
  const newInvoices = watchDevice()
  await confirmForm()
  for (const path of [LIMIT, ISSUE]) {
    const release = backend.hold(path)
    await tap(ISSUE_NOW)
    await tap(ISSUE_NOW)
    release()
    await settled()
  }
  await tapAndWait()
  expect(newInvoices()).toHaveLength(1)
})

test('a return from a screen that covered the confirmation does not offer to issue again', async () => {
  await startAs(MERCHANT)
  await confirmForm()
  await tapAndWait()
  await answer(false)
  await openScreen('settingMng')
  await pass(400)
  void (await import('@/ui/navigation')).back()
  await settled()
  await pass(400)
  expect(seen()).toContain('扫码保存电子发票至微信卡包 已开票 ¥100.00 继 续 开 票')
  expect(seen()).not.toContain(ISSUE_NOW)
})

describe('after a return to the entry screen', () => {
  test('an invoice whose result was shown is followed by a new one without a question', async () => {
    await startAs(MERCHANT)
    const newInvoices = watchDevice()
    const sale = form({ fplxdm: '025' })
    // The same form object is used twice on purpose: an equal sale is no repetition once its
    // result has been shown, so two invoices are right here.
    for (const _ of [1, 2]) {
      await confirmForm(sale)
      await tapAndWait()
      expect(await answer()).toBe('提示: 开票成功')
    }
    expect(newInvoices()).toHaveLength(2)
  })

  test('an invoice whose result was not shown is named, and never taken for the new sale', async () => {
    await startAs(MERCHANT)
    const newInvoices = watchDevice()
    const sale = await confirmForm(form({ fplxdm: '025', groups: [line({ spmc: '测试延迟' })] }))
    await tapAndWait()
    expect(await answer()).toContain('开票结果查询中')

    // The same form object now holds another buyer and 50.00, as if the user had typed over it.
    // The question must name the earlier 海川贸易 and 100.00, so these cannot be read from the form.
    await confirmForm(Object.assign(sale, { ghdwmc: '云栖茶业', hjje: '50.00', groups: [line()] }))
    await tapAndWait()
    expect(await answer(false)).toBe('提示: 上一张发票（购方：海川贸易，合计：100.00元）正在开具。是否仍要开具这一张？')
    expect(newInvoices()).toHaveLength(1)
    await tapAndWait()
    // By now the earlier invoice is finished, so the user is told that first and the new sale goes
    // on to its own success.
    expect(await answer()).toContain('100.00元）已开具。')
    expect(await answer()).toBe('提示: 开票成功')
    expect(newInvoices().map(({ ghdwmc }) => ghdwmc)).toEqual(['云栖茶业', '海川贸易'])
  })

  // The failure happens while queries are lost, so nobody has seen it. The app has to find it out
  // before the next sale, and the first popup is then already the new success.
  test('an invoice that failed meanwhile is not mentioned', async () => {
    await startAs(MERCHANT)
    const sale = await confirmForm(form({ fplxdm: '025', groups: [line({ spmc: '测试拒绝' })] }))
    backend.fail(QUERY)
    await tapAndWait()
    await answer()
    backend.restore()
    await pass(2000)
    await confirmForm(Object.assign(sale, { groups: [line()] }))
    await tapAndWait()
    expect(await answer()).toBe('提示: 开票成功')
  })
})

describe('an edited pre-application', () => {
  async function edit() {
    await startAs(NINGBO, IN_NINGBO)
    const saved = storedInvoice('101')
    const edited = await confirmForm(form({ fplxdm: '007', fpslh: saved.fpqqlsh, status: '101' }), {
      isEditInvoice: true,
    })
    return { saved, edited }
  }

  // Saving deletes the old record and then issues under its number. After a refused issue the
  // deletion is already done, so the second try must skip it: one DELETE over both. The form loses
  // fpslh and status at the end, or a later save would try to replace the record again.
  test('stays deleted after a refused issue, also across a return, and leaves the form once it is saved', async () => {
    const { saved, edited } = await edit()
    backend.answer(ISSUE, { code: 1, errmsg: '购货单位识别号有误' })
    await tapAndWait('保 存')
    await answer()
    backend.restore()
    await confirmForm(edited, { isEditInvoice: true })
    await tapAndWait('保 存')
    expect(await answer()).toBe('提示: 开票预申请保存成功')
    expect(backend.sentTo(DELETE)).toHaveLength(1)
    expect(lastTo(ISSUE)).toMatchObject({ fpqqlsh: saved.fpqqlsh, is_apply: '1' })
    expect(lastTo(ISSUE)).not.toHaveProperty('fpslh')
    expect([edited.fpslh, edited.status]).toEqual([undefined, undefined])
  })

  // Agreeing to the question about the other sale must not skip the deletion or drop the old
  // serial number.
  test('still replaces the saved one when the user goes on despite the unknown result of another sale', async () => {
    const { saved, edited } = await edit()
    await confirmForm()
    backend.fail(ISSUE)
    await tapAndWait()
    await answer()
    backend.restore()
    await confirmForm(edited, { isEditInvoice: true })
    await tapAndWait('保 存')
    expect(await answer()).toContain('是否仍要开具这一张？')
    expect(await answer()).toBe('提示: 开票预申请保存成功')
    expect(backend.sentTo(DELETE)).toHaveLength(1)
    expect(lastTo(ISSUE)).toMatchObject({ fpqqlsh: saved.fpqqlsh })
  })

  test('is not sent when its deletion is refused, or when it was issued while that answer was lost', async () => {
    const { saved } = await edit()
    backend.answer(DELETE, { code: 1, errmsg: '删除失败' })
    await tapAndWait('保 存')
    expect(await answer()).toBe('提示: 删除失败')
    backend.fail(DELETE)
    await tapAndWait('保 存')
    expect(await answer()).toBe('提示: 网络请求失败')
    backend.restore()
    // Changes the record on the device itself, as if it had been issued while the answer to the
    // deletion was lost. The next save must notice this, and the last check wants this very object
    // still in the list.
    Object.assign(saved, { status: '0', statusstr: '开票成功' })
    await tapAndWait('保 存')
    expect(await answer()).toContain('“开票成功”，无法保存')
    expect(backend.sentTo(ISSUE)).toEqual([])
    expect(device().invoices).toContain(saved)
  })
})
