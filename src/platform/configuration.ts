import settings from 'virtual:settings'
import { reactive } from 'vue'
import { LocalStore } from './LocalStore'
import { platform } from './native'
import type { StoredKey } from './storedKeys'

const { edition: editionName, servers, ...given } = settings
const testing = servers === 'test'

const EDITIONS = {
  main: {
    appNameChinese: '铺易宝',
    appName: 'vovudOru',
    appID: '200002',
    eventID: '003001',
    messagePrefix: 'vovudOru_id_',
    intactMode: true,
  },
  partner: {
    appNameChinese: '青禾宝',
    appName: 'lumaTide',
    appID: '200004',
    eventID: '006001',
    messagePrefix: 'lumaTide_',
    intactMode: false,
  },
}

/** What this edition of the app is called, and how it names itself to the back end. */
export const edition =
  editionName === 'partner'
    ? EDITIONS.partner
    : { ...EDITIONS.main, appID: editionName === 'pos' ? '200007' : EDITIONS.main.appID }

/** Read from the store, where every start writes the name. */
export const isMainEdition = () => LocalStore.get('appNameChinese') === EDITIONS.main.appNameChinese

/** The server configuration. Hosts end without a slash; a key that this build lacks reads as nothing. */
export const SERVER_ENV = {
  ...given,
  APP_ENV: testing ? 'DEBUG' : 'RELEASE',
  MSG_PRE: (testing ? 'test_' : '') + edition.messagePrefix,
  ALI_LOGSTORE: testing ? 'korvel' : 'korvel_prod',
  ORGIDNINGBO: '1304221336041001',
  TJTAG: 'tjqd',
  JSQDTAG: 'rizi',
  CPYTAG: 'cpy',
  get(key: string): string | undefined {
    const value = (SERVER_ENV as Record<string, unknown>)[key]
    return typeof value === 'string' && value ? value : undefined
  },
}

/** The invoice platform's id of this app. */
export const kvAppId = SERVER_ENV.get('kvAppId')

export const PATCH_VERSION = '1.3.6'
export const VERSIONCODE = '1143'

const SIMPLIFIED_MODELS = ['WPOS-3', 'WISENET5', 'P1000']
const SENSITIVE_MODELS = ['A930', 'N910']

/** What the device's model switches on and off. Until the device names its model, everything is on. */
export const phoneFeatures = reactive({
  DEVICE_MODEL: '',
  /** False in simplified mode, which does without payments, orders and statistics. */
  intactMode: edition.intactMode,
  posTypeShow: true,
})

export const isSimplifiedModel = (model: string) => SIMPLIFIED_MODELS.includes(model)
export const isSensitiveModel = (model = phoneFeatures.DEVICE_MODEL) => SENSITIVE_MODELS.includes(model)

export function applyDeviceModel(model: string): void {
  phoneFeatures.DEVICE_MODEL = model
  phoneFeatures.intactMode = edition.intactMode && !isSimplifiedModel(model)
  phoneFeatures.posTypeShow = model !== 'K9'
}

const STORED_HOSTS = ['HOST', 'HOST2', 'HOST3', 'HOST4', 'DEROZUZUR', 'PRO', 'PUSH', 'OPENPLAT'] as const

/** Written at every start over what an earlier version may have left. */
export function storeStartValues(): void {
  const values: Partial<Record<StoredKey, string>> = {
    PLAT: platform(),
    DEBUG: '0',
    DEBUG_LOG: '1',
    PATCH_VERSION,
    VERSIONCODE,
    appNameChinese: edition.appNameChinese,
    appName: edition.appName,
    MSG_TIME: '',
  }
  for (const host of STORED_HOSTS) values[host] = SERVER_ENV.get(host)
  for (const key of Object.keys(values) as StoredKey[]) LocalStore.set(key, values[key])
}

/** Whom a payment registration names as business manager. */
export const Province_Email_Mapper = { province_email: settings.province_email ?? {} }
