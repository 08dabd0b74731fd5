/*
 * Checks the watch over a signed-in employee: the backend is asked whether the store, the account
 * and the rights are still those stored at login, and a difference ends the session with a
 * message. The question goes out at the start, each minute and before an action that needs a
 * right. A refused, lost or incomplete answer proves nothing and leaves the employee signed in.
 * `fine` is the answer that agrees with the stored employee, and the tests change parts of it.
 */
import { describe, expect, test, vi } from 'vitest'
import { backend, seen, settled, signedInAs, startApp, tap } from '../world'

const STAFF = '/api/vovudOru/getStaffInfo'
const EMPLOYEE = '13800000002'
const roles = (...codes: string[]) => codes.map((appcode) => ({ appcode }))
const fine = { store_info: { storeStatus: 0 }, isenable: 1, employee_roles: roles('system_pay', 'system_invoice') }
const isSignedIn = () => !!localStorage.getItem('USER_MODEL_BD')

async function ask() {
  const { getStaffInfoStatus } = await import('@/account/staffWatch')
  return getStaffInfoStatus()
}

describe('an employee', () => {
  // Two rows carry two reasons at once and so fix the order: an offline store comes before a
  // disabled account, and that before changed rights. In the last row the number of rights is
  // still two, but `system_invoice` is missing, so comparing the counts would not be enough.
  test.each([
    ['has an offline store', { store_info: { storeStatus: '1' }, isenable: 0 }, '您的所属门店已下线，请重新登录'],
    ['was moved', { store_info: { storeStatus: 0, storeId: 302 } }, '您的所属门店已变更，请重新登录'],
    ['is disabled', { isenable: '0', employee_roles: [] }, '您的账号已停用'],
    ['lost a right', { employee_roles: roles('system_pay') }, '您的账号权限已修改，请重新登录'],
    ['got other rights', { employee_roles: roles('system_pay', 'system_order') }, '您的账号权限已修改，请重新登录'],
    ['has a right twice', { employee_roles: roles('system_pay', 'system_pay') }, '您的账号权限已修改，请重新登录'],
  ])('who %s is signed out and asked to sign in again', async (_, change, message) => {
    signedInAs(EMPLOYEE)
    await startApp()
    backend.answer(STAFF, { code: 0, result: { ...fine, ...change } })
    await ask()
    await settled()
    expect(seen()).toContain(`提示 ${message}`)
    expect(isSignedIn()).toBe(false)
    const { isDialogShown } = await import('@/ui/dialogs')
    // The login must not cover the message: it opens once the message has been confirmed.
    expect(isDialogShown('loginmodal')).toBe(false)
    await tap('确定')
    await vi.waitFor(() => expect(isDialogShown('loginmodal')).toBe(true), 20_000)
  })

  // A store number is compared by value, so '301' as a text is the same store, and 'null' is no
  // number to judge by. Missing rights are not the same as an empty list, and the content of a
  // refusal is ignored, even where it says that the account is disabled.
  test.each([
    ['the same rights in another order', { code: 0, result: fine }],
    ['the same store as a text', { code: 0, result: { ...fine, store_info: { storeId: '301' } } }],
    ['a store without a number', { code: 0, result: { ...fine, store_info: { storeId: 'null' } } }],
    ['a refusal', { code: 7, result: { isenable: 0 } }],
    ['nothing to judge by', { code: 0 }],
    ['no word about the rights', { code: 0, result: { isenable: 1 } }],
    ['no usable answer', () => new Response('', { status: 502 })],
  ])('stays signed in after %s', async (_, reply) => {
    signedInAs(EMPLOYEE)
    await startApp()
    backend.answer(STAFF, reply)
    await ask()
    expect(isSignedIn()).toBe(true)
    backend.fail()
    await ask()
    expect(isSignedIn()).toBe(true)
  })

  test('is told once, and whoever signs in next is left alone', async () => {
    signedInAs(EMPLOYEE)
    await startApp()
    const { popups } = await import('@/ui/popups')
    const { beginSession } = await import('@/session/session')
    backend.answer(STAFF, { code: 0, result: { ...fine, isenable: 0 } })
    // Both questions are under way before either is answered, so both find the account disabled,
    // yet the employee is signed out and told once.
    await Promise.all([ask(), ask()])
    await settled()
    expect(popups.filter(({ message }) => message === '您的账号已停用')).toHaveLength(1)

    signedInAs(EMPLOYEE)
    beginSession()
    // The held answer still says that the account is disabled, but it was asked for the employee.
    // It arrives after `beginSession` for a merchant, whose login must survive it.
    const release = backend.hold(STAFF)
    const late = ask()
    await settled()
    signedInAs('13800000001')
    beginSession()
    release()
    await late
    await settled()
    expect(isSignedIn()).toBe(true)
  })
})

describe('the question', () => {
  test('carries merchant, store and employee, and is asked before each right', async () => {
    signedInAs(EMPLOYEE)
    await startApp()
    const before = backend.sentTo(STAFF).length
    const { checkEmployeeJurisdiction } = await import('@/guards/access')
    const act = vi.fn()
    checkEmployeeJurisdiction(1, act)
    // The action runs at once, before the answer is there. The question goes along with it and
    // does not hold it up.
    expect(act).toHaveBeenCalled()
    await settled()
    expect(backend.sentTo(STAFF)).toHaveLength(before + 1)
    expect(backend.sentTo(STAFF)[before]!.fields).toMatchObject({ merchantId: '1000101', storeId: '301', id: '9002' })
  })

  // Each list holds the running total at the start, after one minute and after two. The second row
  // has other account settings and is watched all the same; the other accounts, and an app with
  // nobody signed in, ask nothing.
  test.each([
    [EMPLOYEE, {}, [1, 2, 3]],
    [EMPLOYEE, { isKV: 1, departID: '101' }, [1, 2, 3]],
    ['13800000001', {}, [0, 0, 0]],
    ['13800000004', {}, [0, 0, 0]],
    [undefined, {}, [0, 0, 0]],
  ])('%s %j: at start and after each minute it was asked %j times', async (login, more, times) => {
    if (login) signedInAs(login, more)
    await startApp()
    // The clock has to be replaced before the watch sets its interval, or advancing it would have
    // no effect. Other timers stay real, so waiting for replies still works.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
    const { checkStaffInfo } = await import('@/account/staffWatch')
    checkStaffInfo()
    const asked = [backend.sentTo(STAFF).length]
    for (let minute = 0; minute < 2; minute++) {
      vi.advanceTimersByTime(60_000)
      await settled()
      asked.push(backend.sentTo(STAFF).length)
    }
    expect(asked).toEqual(times)
  })
})
