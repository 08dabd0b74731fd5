import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { seller } from '@/session/user'
import { transmit } from './backend/http'
import { withoutSecrets } from './secrets'

/** 0 sign-in and merchant, 1 payments and push, 2 invoices, 3 orders. */
export type LogService = 0 | 1 | 2 | 3
/** 1 trace, 3 information, 4 expected failure, 5 error, 6 account locked; invoice failures come as text. */
export type LogLevel = 1 | 3 | 4 | 5 | 6 | '4' | '5'

interface LogInfo {
  title: string
  description: string
  /** Where and on what it happened; its first member is `sceneEntry`. */
  refer: Record<string, unknown>
}

let store = SERVER_ENV.get('ALI_LOGSTORE')

function userAgent(): string | undefined {
  const system = { IOS: 'iPhone', ANDROID: 'android' }[LocalStore.get('PLAT', '')]
  const version = `${LocalStore.get('SYSTEM_VERSION', '')}/VovudOru Version:${LocalStore.get('PATCH_VERSION', '')}`
  return system && `${system} OS:${version}`
}

function whoAndWhen() {
  const { unionMerchantId: merchantId, xsfmc: merchantName } = seller()
  return { merchantId, merchantName, time: Date.now(), useragent: userAgent() }
}

/** The log service takes texts only. */
async function write(fields: Record<string, unknown>): Promise<void> {
  const entry: Record<string, string> = {}
  for (const [name, value] of Object.entries(fields))
    if (value !== undefined) entry[name] = withoutSecrets(typeof value === 'string' ? value : JSON.stringify(value))
  const body = JSON.stringify({ __logs__: [entry] })
  await transmit(`${SERVER_ENV.get('ALI_LOGHOST')}/logstores/${store}/track`, {
    method: 'POST',
    body,
    contentType: 'application/json',
    headers: { 'x-log-apiversion': '0.6.0', 'x-log-bodyrawsize': String(new Blob([body]).size) },
  })
}

/** Sends events and failures to the cloud log. Fire and forget: its own failures are ignored. */
export const AliLogSrv = {
  async init(name = store): Promise<void> {
    store = name
  },
  logger(service: LogService, level: LogLevel, info: LogInfo): Promise<void> {
    const written = write({ ...info, ...whoAndWhen(), service, level })
    written.catch(() => {})
    return written
  },
}
