/*
 * Checks which settings a build accepts and what the app makes of them. `build` calls the hooks of
 * the `settings` plugin by hand, in the order `configResolved`, `resolveId`, `load`, and reads the
 * resulting module back as an object. `buildWith` first writes the settings to one temporary file
 * that the tests share, so each test has to write what it needs before it builds. The last test
 * covers a build that finds no settings file.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { missingSettings, settings, simulatedSettings } from '../../tools/settings'

const file = join(mkdtempSync(join(tmpdir(), 'settings-')), 'settings.json')
const complete = simulatedSettings('https://shop.example:8443/api')

/** What a build gives to the app, with the settings file that `SETTINGS` names. */
function build(named = file): Record<string, unknown> {
  vi.stubEnv('SETTINGS', named)
  const plugin = settings() as any
  plugin.configResolved({ command: 'build' })
  // The module is `export default` followed by JSON, so what is left after removing that prefix
  // can be parsed.
  return JSON.parse(plugin.load(plugin.resolveId('virtual:settings')).replace('export default ', ''))
}

function buildWith(given: unknown) {
  // A text is written as it stands, which lets a test put invalid JSON into the file.
  writeFileSync(file, typeof given === 'string' ? given : JSON.stringify(given))
  return build()
}

// Every row has `HOSTKRS` in its file, but only the one with the test servers gets it back from
// `SERVER_ENV`. The edition decides the names, the IDs and `intactMode`, while `servers` decides
// the environment and the log store. The message prefix depends on both.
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
  const built = buildWith({ ...complete, servers: 'release', HOSTKRS: 'https://krs.example', ...given })
  // The mock has to be in place before `configuration` is imported, and the reset makes that
  // import run the module again for each row.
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

test('a build takes the settings that it knows, and needs none that nothing reads', () => {
  const without = (...keys: string[]) =>
    Object.fromEntries(Object.entries(complete).filter(([key]) => !keys.includes(key)))
  const unread = ['QUENDAL', 'PAYHUB', 'TJPRO', 'TJAESKEY', 'HOST_SHANGCHENG']
  // An empty `MALL_HOST` is allowed and kept, while the unknown `PASSWORD` is left out of the
  // build. With the release servers `HOSTKRS` may be missing too.
  const read = { ...without(...unread), MALL_HOST: '' }
  expect(buildWith({ ...read, PASSWORD: 'left behind' })).toEqual(read)
  const released = { ...without(...unread, 'HOSTKRS'), servers: 'release' }
  expect(buildWith(released)).toEqual(released)
})

const NO_ADDRESS = 'must be an http(s) address that ends without a slash'

// `JSON.stringify` leaves out a key that is undefined, so `HOST` is really absent from the file,
// while null is written and fails as not being a text. An empty `TOKEN` counts as missing. The
// faults have an order of their own: `HOSTKRS` is reported before `TOKEN`, although the row gives
// them the other way round.
test.each([
  [{ edition: 'Partner', servers: '' }, ['edition must be main or pos or partner', 'servers must be release or test']],
  [{ HOST: undefined, TOKEN: '', HOSTKRS: undefined }, ['HOST is missing', 'HOSTKRS is missing', 'TOKEN is missing']],
  [{ NINGBO_RESET_PASSWORD: 123456 }, ['NINGBO_RESET_PASSWORD must be a text']],
  [{ APP_PACKAGE_ID: null, HOST2: {} }, ['HOST2 must be a text', 'APP_PACKAGE_ID must be a text']],
  ...[
    'api.example',
    'ftp://api.example',
    'https://',
    'https://api.example/',
    'https://a b',
    'https://api.example?a=1',
  ].map((address): [object, string[]] => [
    { PUSH: address, CODE_CARD_HOST: address },
    [`PUSH ${NO_ADDRESS}`, `CODE_CARD_HOST ${NO_ADDRESS}`],
  ]),
  [{ ipdz: 'tax.example' }, ['ipdz must be an IPv4 address']],
  [{ ipdz: '10.0.0.256' }, ['ipdz must be an IPv4 address']],
])('a build with %j fails, with a line for each fault', (wrong, faults) => {
  // One error carries all faults, so a build doesn't stop at the first.
  const message = faults.map((fault) => `${file}: ${fault}`).join('\n')
  expect(() => buildWith({ ...complete, ...wrong })).toThrow(expect.objectContaining({ message }))
})

test('a build fails when its settings file is missing or holds no object', () => {
  for (const text of ['{"TOKEN": abc}', '[]', 'null', ''])
    expect(() => buildWith(text)).toThrow(`${file} doesn't hold a JSON object`)
  expect(() => build('nowhere.json')).toThrow("SETTINGS names nowhere.json, which isn't there")
})

test('a build without a settings file warns and gets made-up values', () => {
  const project = process.cwd()
  const warn = vi.fn()
  const close = () => (missingSettings() as any).closeBundle.call({ warn })
  buildWith(complete)
  close()
  expect(warn).not.toHaveBeenCalled()
  try {
    // An empty directory makes sure that no settings file of the project is found. The working
    // directory belongs to the whole process, so it has to be restored even when an expectation
    // fails.
    process.chdir(mkdtempSync(join(tmpdir(), 'project-')))
    const values = { edition: 'main', servers: 'release', HOST: 'https://host.invalid', ipdz: '192.0.2.1' }
    expect(build('')).toMatchObject({ ...values, TOKEN: expect.stringMatching(/^[0-9a-f]{32}$/) })
    close()
    expect(warn).toHaveBeenCalledTimes(1)
  } finally {
    process.chdir(project)
  }
})
