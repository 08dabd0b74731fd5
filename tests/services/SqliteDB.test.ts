/*
 * Checks the key-value store in `SqliteDB` against the simulated phone from `../world`. Every test
 * starts with a newly imported module, while the phone keeps what was stored, so a second `load`
 * within a test acts as the next page. `open` has to be called before values can be read or
 * written, and the tests that skip it expect a rejection.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { phone, seen, settled, startApp, usePhone } from '../world'

let SqliteDB: typeof import('@/services/SqliteDB').SqliteDB

/** A page that was just loaded. */
async function load() {
  vi.resetModules()
  ;({ SqliteDB } = await import('@/services/SqliteDB'))
}
const open = () =>
  SqliteDB.initDatabase('my.sqlite', 'KeyValue', 'key VARCHAR(40) NOT NULL PRIMARY KEY, value TEXT NOT NULL')
beforeEach(load)

test('values are found again, also by the next page and while the database is still opening', async () => {
  // Not awaited, so the calls below are made while the database is still opening. They have to
  // wait for it instead of failing with "isn't open".
  void open()
  await expect(SqliteDB.getKeyValue('Account')).rejects.toBeUndefined()
  // The quotes would end a text inside an SQL statement, so this value only comes back unchanged
  // if it is passed as data.
  const odd = `13800000001,o'neil"; DROP TABLE KeyValue; --`
  expect(await SqliteDB.keyValueInsertOrUpdate('Account', 'first')).toBe('success')
  expect(await SqliteDB.keyValueInsertOrUpdate('Account', odd)).toBe('success')
  await SqliteDB.keyValueInsertOrUpdate("o'key", '')
  await load()
  await open()
  expect(await SqliteDB.getKeyValue('Account')).toBe(odd)
  expect(await SqliteDB.getKeyValue("o'key")).toBe('')

  // Neither deletion is awaited, yet the read that follows has to see its effect.
  SqliteDB.deleteKeyValue('Account')
  await expect(SqliteDB.getKeyValue('Account')).rejects.toBeUndefined()
  SqliteDB.clearTableValue('KeyValue')
  await expect(SqliteDB.getKeyValue("o'key")).rejects.toBeUndefined()
})

test('without an open database both promises reject, and a statement that fails rejects with nothing', async () => {
  await expect(SqliteDB.getKeyValue('Account')).rejects.toThrow("isn't open")
  await expect(SqliteDB.keyValueInsertOrUpdate('Account', '')).rejects.toThrow("isn't open")
  phone.answer('CapacitorSQLite.run', () => {
    throw new Error('disk full')
  })
  await open()
  await expect(SqliteDB.keyValueInsertOrUpdate('Account', 'x')).rejects.toBeUndefined()

  usePhone({ platform: 'HTML' })
  await load()
  await open()
  await expect(SqliteDB.getKeyValue('Account')).rejects.toThrow('no database')
})

test('a table is named in words of the app only', async () => {
  await SqliteDB.initDatabase('my.sqlite', 'KeyValue (x); DROP TABLE KeyValue; --', 'key TEXT')
  await expect(SqliteDB.getKeyValue('Account')).rejects.toThrow('no name of a table')
  expect(phone.callsOf('CapacitorSQLite.execute')).toEqual([])
})

test('remembered accounts come back when the local store was emptied', async () => {
  await open()
  await SqliteDB.keyValueInsertOrUpdate('Account', '13800000001,13800000002')
  await startApp()
  await vi.waitFor(() => expect(localStorage.Account).toBe('13800000001,13800000002'))
  const running = await import('@/services/SqliteDB')
  void running.SqliteDB.echoTest()
  await settled()
  expect(seen()).toContain('Echo test OK')
})

test("an earlier version's file is taken over, once", async () => {
  // The value is JSON text within JSON, so `"old"` is read back without its quotes. The second
  // `open` below must not import the file again, or `old` would replace `new`.
  phone.kept.setItem('file:default/my.sqlite', JSON.stringify({ KeyValue: { Account: '"old"' } }))
  await open()
  expect(await SqliteDB.getKeyValue('Account')).toBe('old')
  await SqliteDB.keyValueInsertOrUpdate('Account', 'new')
  await open()
  expect(await SqliteDB.getKeyValue('Account')).toBe('new')
})
