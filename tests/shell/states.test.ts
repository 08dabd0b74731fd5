/*
 * Gathers the names and addresses of the screen tables into one list and checks that no value
 * occurs twice.
 */
import { expect, test } from 'vitest'

test('no subject takes the name or the address of another screen', () => {
  const files = import.meta.glob<Record<string, object>>(['@/shell/states/*.ts', '!**/params.ts'], { eager: true })
  const tables = Object.values(files).flatMap((module) => Object.values(module))
  const taken = tables.flatMap((table) => Object.entries(table)).flatMap(([name, { url }]) => [name, url])
  // Guards against a glob that finds no files, which would pass the next check unnoticed.
  expect(taken).toContain('tab.dash')
  expect(taken.filter((it, at) => taken.indexOf(it) !== at)).toEqual([])
})
