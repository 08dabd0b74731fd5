/*
 * Covers the list of accounts that have signed in before, a comma-separated text in
 * `localStorage.Account` with a copy in the database. `accountRemember` moves an account to the
 * end and writes both, while `openAccountMenu` offers the list and puts the chosen account into
 * the login form. `kept` replaces reading and writing the database, so it has to run before either
 * is used.
 */
import { describe, expect, test, vi } from 'vitest'
import { seen, settled, startApp, tap } from '../world'

const remembered = () => import('@/account/remembered')
async function kept(value: string | undefined) {
  const { SqliteDB } = await import('@/services/SqliteDB')
  vi.spyOn(SqliteDB, 'getKeyValue').mockImplementation(() =>
    value === undefined ? Promise.reject(new Error('no such key')) : Promise.resolve(value as never),
  )
  // Writing fails on purpose, as the new order must stand in local storage even so. The spy tells
  // what was to be written.
  return vi.spyOn(SqliteDB, 'keyValueInsertOrUpdate').mockRejectedValue(new Error('no table'))
}

describe('an account that signs in stands last, and once', () => {
  // Accounts are compared whole: `138` must not remove `1380`. An entry `undefined` is dropped,
  // and an empty account changes and writes nothing.
  test.each([
    [null, 'a', 'a'],
    ['', 'a', 'a'],
    ['a,b,c', 'a', 'b,c,a'],
    ['a,b', 'b', 'a,b'],
    ['1380', '138', '1380,138'],
    ['a', '', 'a'],
    ['undefined', 'a', 'a'],
  ])('%j and then "%s": "%s"', async (before, account, after) => {
    if (before !== null) localStorage.Account = before
    const written = await kept(undefined)
    const { accountRemember } = await remembered()
    accountRemember(account)
    expect(localStorage.Account).toBe(after)
    expect(written.mock.calls).toEqual(account ? [['Account', after]] : [])
  })
})

describe('the menu', () => {
  const offered = () => [...document.querySelectorAll('.van-action-sheet__item')].map((item) => item.textContent)
  async function openMenu() {
    const { openAccountMenu } = await remembered()
    void openAccountMenu()
    await settled()
  }

  // Up to five accounts keep their stored order; of seven, the last five are offered, newest
  // first.
  test.each([
    ['b,undefined,c', undefined, ['b', 'c']],
    ['b,c,a', undefined, ['b', 'c', 'a']],
    ['1,2,3,4,5', undefined, ['1', '2', '3', '4', '5']],
    ['1,2,3,4,5,6,7', undefined, ['7', '6', '5', '4', '3']],
    ['', 'x,y', ['x', 'y']],
  ])('"%s" in the store and %j in the database: %j', async (stored, database, shown) => {
    localStorage.Account = stored
    await startApp()
    await kept(database)
    await openMenu()
    expect(offered()).toEqual(shown)
    // A list that came from the database is copied to local storage.
    expect(localStorage.Account).toBe(stored || database)

    const { loginUserModel } = await import('@/account/login/loginForm')
    Object.assign(loginUserModel, { email: 'old', password: 'secret' })
    await tap(shown[1]!)
    expect(loginUserModel).toMatchObject({ email: shown[1], password: '' })
  })

  test('with nobody remembered it says so', async () => {
    await startApp()
    await kept(undefined)
    await openMenu()
    expect(seen()).toContain('暂未登陆过用户！')
  })
})
