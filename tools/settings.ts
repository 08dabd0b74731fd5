import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { isIPv4 } from 'node:net'
import { inspect } from 'node:util'
import type { Plugin } from 'vite'

// What a build is given. Everything here reaches the app as `virtual:settings`.
const HOSTS = [
  'HOST',
  'HOST2',
  'HOST3',
  'HOST4',
  'PRO',
  'QUENDAL',
  'KORVEL',
  'PAYHUB',
  'DEROZUZUR',
  'NINGBOINVOICEDOWNLOADHOST',
  'PUSH',
  'TJPRO',
  'SCANKP',
  'OPENPLAT',
  'ALI_LOGHOST',
  'HELP_SITE',
]
/** Left out when `servers` is `release`. */
const TEST_HOSTS = ['HOSTKRS', 'HOST_SHANGCHENG']
/** No made-up values: a code card would store its own, and lead its customers nowhere. */
const OTHER_HOSTS = ['CODE_CARD_HOST', 'MALL_HOST', 'MALL_PAY_HOST', 'MALL_H5_CASHIER']
const SECRETS: Record<string, number> = {
  TOKEN: 32,
  TJAESKEY: 16,
  BizAppId: 32,
  kvAppId: 32,
  NINGBO_RESET_PASSWORD: 6,
}
/** Each with its fallback. */
const TEXTS: Record<string, string> = {
  PLATFORM_SUPPORT_TEL: '400-000-0000',
  ABOUT_FOOTER: '示例科技 提供技术支持',
  VIDEO_SERVICE_DEPARTMENT: '1001',
  LEGAL_HOTLINE: '400-000-0001',
  LEGAL_SERVICE_QQ: '800000001',
  ipdz: '192.0.2.1',
}

const OTHER_TEXTS = ['CLOUD_PRINTER_MAIL_DOMAIN', 'APP_PACKAGE_ID']

const ADDRESSES = [...HOSTS, ...TEST_HOSTS, ...OTHER_HOSTS]
const KEYS = [...ADDRESSES, ...Object.keys(SECRETS), ...Object.keys(TEXTS), ...OTHER_TEXTS]
/** Nothing reads the last five. */
const OPTIONAL = [...OTHER_HOSTS, ...OTHER_TEXTS, 'QUENDAL', 'PAYHUB', 'TJPRO', 'TJAESKEY', 'HOST_SHANGCHENG']

export const madeUpSecret = (key: string) =>
  createHash('sha256').update(`made up ${key}`).digest('hex').slice(0, SECRETS[key])

const standIn = (key: string) =>
  key in SECRETS ? madeUpSecret(key) : `https://${key.toLowerCase().replace('_', '-')}.invalid`

/** The settings for a simulated back end at this address. `editions.mjs` loads them. @public */
export const simulatedSettings = (origin: string) => ({
  edition: 'main',
  servers: 'test',
  ...Object.fromEntries([...HOSTS, ...TEST_HOSTS, 'CODE_CARD_HOST'].map((key) => [key, origin])),
  ...Object.fromEntries(Object.keys(SECRETS).map((key) => [key, madeUpSecret(key)])),
  ...TEXTS,
  DEROZUZUR: `${origin}/korvel`,
  SCANKP: `${origin}/toThirdPlat`,
  province_email: { 3300: 'zhejiang@example.com' },
})

/** In development and tests it answers on the page's own origin. */
const simulated = () =>
  `export default ${JSON.stringify(simulatedSettings('<origin>')).replaceAll('"<origin>', 'location.origin + "')}`

const CHOICES: Record<string, string[]> = { edition: ['main', 'pos', 'partner'], servers: ['release', 'test'] }

const isAddress = (text: string) =>
  /^https?:\/\/[^\s/?#][^\s?#]*$/.test(text) && !text.endsWith('/') && URL.canParse(text)

/** What is wrong with the value of a key, if anything. An empty text is no value. */
function faultOf(key: string, value: unknown, isRequired: boolean): string | undefined {
  const choices = CHOICES[key]
  if (choices) return choices.includes(value as string) ? undefined : `must be ${choices.join(' or ')}`
  if (value === undefined || value === '') return isRequired ? 'is missing' : undefined
  if (typeof value !== 'string') return 'must be a text'
  if (ADDRESSES.includes(key) && !isAddress(value)) return 'must be an http(s) address that ends without a slash'
  return key === 'ipdz' && !isIPv4(value) ? 'must be an IPv4 address' : undefined
}

/** Ends the build. Vite prints the error as `inspect` shows it: the text alone, without a stack. */
function fail(text: string): never {
  throw Object.assign(new Error(text), { [inspect.custom]: () => text })
}

function parse(file: string): Record<string, unknown> {
  if (!existsSync(file)) fail(`SETTINGS names ${file}, which isn't there`)
  try {
    const given: unknown = JSON.parse(readFileSync(file, 'utf8'))
    if (typeof given === 'object' && given && !Array.isArray(given)) return given as Record<string, unknown>
  } catch {
    // The error quotes the file, which holds secrets.
  }
  return fail(`${file} doesn't hold a JSON object`)
}

const fileName = () => process.env.SETTINGS || (existsSync('settings.json') ? 'settings.json' : undefined)

/** Only what the app knows gets into a build: a file may hold the settings of several. */
function built(): Record<string, unknown> {
  const file = fileName()
  const given: Record<string, unknown> = { edition: 'main', servers: 'release', ...(file && parse(file)) }
  const isRequired = (key: string) => !OPTIONAL.includes(key) && (key !== 'HOSTKRS' || given.servers === 'test')
  if (!file) for (const key of KEYS.filter(isRequired)) given[key] = TEXTS[key] ?? standIn(key)

  const keys = [...Object.keys(CHOICES), ...KEYS]
  const faults = keys.flatMap((key) => {
    const fault = faultOf(key, given[key], isRequired(key))
    return fault ? [`${file}: ${key} ${fault}`] : []
  })
  if (faults.length) fail(faults.join('\n'))
  const isLeftOut = (key: string) => given.servers === 'release' && TEST_HOSTS.includes(key)
  return Object.fromEntries(
    [...keys, 'province_email'].filter((key) => !isLeftOut(key)).map((key) => [key, given[key]]),
  )
}

export function settings(): Plugin {
  let values: Record<string, unknown> | undefined
  return {
    name: 'settings',
    configResolved({ command }) {
      if (command === 'build') values = built()
    },
    resolveId: (id) => (id === 'virtual:settings' ? '\0settings' : undefined),
    load(id) {
      if (id !== '\0settings') return
      return values ? `export default ${JSON.stringify(values)}` : simulated()
    },
  }
}

/** Stands apart from `settings`, which the mall's build has too: this comes once, and last. */
export const missingSettings = (): Plugin => ({
  name: 'missing-settings',
  apply: 'build',
  closeBundle() {
    if (!fileName())
      this.warn(
        "This build can't be shipped: without a settings.json, its hosts and secrets are made up. See docs/settings.md.",
      )
  },
})
