import { createHash } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

// What each build must be given. Everything here reaches the app as `virtual:settings`.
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
const TEST_HOSTS = ['HOSTKRS', 'HOST_SHANGCHENG']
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

/** The mall has a default for each of these. */
const MALL_KEYS = ['MALL_HOST', 'MALL_PAY_HOST', 'MALL_H5_CASHIER', 'APP_PACKAGE_ID']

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

/** Only what the app knows gets into a build: a file may hold the settings of several. */
function built(warn: (text: string) => void): string {
  const file = process.env.SETTINGS ?? 'settings.json'
  if (process.env.SETTINGS && !existsSync(file)) throw new Error(`SETTINGS names ${file}, which isn't there`)
  const given: Record<string, string> = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {}
  const settings: Record<string, string | undefined> = {
    province_email: given.province_email,
    CLOUD_PRINTER_MAIL_DOMAIN: given.CLOUD_PRINTER_MAIL_DOMAIN,
    // No made-up value: it would be stored with a card, and lead its customers nowhere.
    CODE_CARD_HOST: given.CODE_CARD_HOST,
  }
  for (const key of MALL_KEYS) settings[key] = given[key]
  for (const [key, choices] of Object.entries(CHOICES)) {
    settings[key] = given[key] ?? choices[0]!
    if (!choices.includes(settings[key])) throw new Error(`${file}: ${key} must be ${choices.join(' or ')}`)
  }
  const keys = [...HOSTS, ...Object.keys(SECRETS), ...Object.keys(TEXTS)]
  if (settings.servers === 'test') keys.push(...TEST_HOSTS)
  const missing = keys.filter((key) => !given[key])
  if (missing.length) warn(`This build can't be shipped: ${file} lacks ${missing.join(', ')}; made-up values stand in.`)
  for (const key of keys) settings[key] = given[key] || (TEXTS[key] ?? standIn(key))
  return `export default ${JSON.stringify(settings)}`
}

export function settings(): Plugin {
  let building = false
  return {
    name: 'settings',
    configResolved: (config) => void (building = config.command === 'build'),
    resolveId: (id) => (id === 'virtual:settings' ? '\0settings' : undefined),
    load(id) {
      if (id !== '\0settings') return
      return building ? built((text) => this.warn(text)) : simulated()
    },
  }
}
