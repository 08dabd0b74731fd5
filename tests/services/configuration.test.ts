import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { settings } from '../../tools/settings'

const file = join(mkdtempSync(join(tmpdir(), 'settings-')), 'settings.json')

/** What a build with these settings gives to the app, and what it warns of. */
function build(given: Record<string, unknown>): { built: Record<string, unknown>; warnings: string } {
  writeFileSync(file, JSON.stringify(given))
  vi.stubEnv('SETTINGS', file)
  const plugin = settings() as any
  plugin.configResolved({ command: 'build' })
  const warn = vi.fn()
  const code: string = plugin.load.call({ warn }, plugin.resolveId('virtual:settings'))
  return { built: JSON.parse(code.replace('export default ', '')), warnings: warn.mock.calls.join() }
}

test.each([
  [{}, ['铺易宝', 'vovudOru', '200002', '003001', true, 'RELEASE', 'vovudOru_id_', 'korvel_prod', undefined]],
  [
    { edition: 'pos', servers: 'test' },
    ['铺易宝', 'vovudOru', '200007', '003001', true, 'DEBUG', 'test_vovudOru_id_', 'korvel', 'https://krs.example'],
  ],
  [
    { edition: 'partner' },
    ['青禾宝', 'lumaTide', '200004', '006001', false, 'RELEASE', 'lumaTide_', 'korvel_prod', undefined],
  ],
])('a build with %j calls itself %j', async (given, expected) => {
  const { built } = build({ HOSTKRS: 'https://krs.example', ...given })
  vi.resetModules()
  vi.doMock('virtual:settings', () => ({ default: built }))
  const { phoneFeatures, edition, SERVER_ENV } = await import('@/platform/configuration')
  const { appNameChinese, appName, appID, eventID } = edition
  const [environment, prefix, log, mall] = ['APP_ENV', 'MSG_PRE', 'ALI_LOGSTORE', 'HOSTKRS'].map(SERVER_ENV.get)
  expect([appNameChinese, appName, appID, eventID, phoneFeatures.intactMode, environment, prefix, log, mall]).toEqual(
    expected,
  )
  vi.doUnmock('virtual:settings')
})

test('a build names the settings that it lacks, takes none that it does not know and no edition that is none', () => {
  const { built, warnings } = build({ HOST: 'https://shop.example', TOKEN: '', PASSWORD: 'left behind' })
  expect(built).toMatchObject({ HOST: 'https://shop.example', HOST2: 'https://host2.invalid' })
  expect(built.TOKEN).toMatch(/^[0-9a-f]{32}$/)
  expect(built).not.toHaveProperty('PASSWORD')
  expect(warnings).toContain('lacks HOST2, ')
  expect(warnings).toContain('TOKEN')
  expect(() => build({ edition: 'Partner' })).toThrow('edition must be main or pos or partner')
})
