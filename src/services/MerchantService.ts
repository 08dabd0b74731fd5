/*
 * Sends requests about merchants, stores, speakers and staff to one of two hosts, each as a
 * form-encoded POST. Calls with a fixed path are built by `operation`, while reading and saving
 * settings first choose a path by whether the store id names a real store. Both ways end in
 * `post`, which adds the session's query to the address and passes the response through
 * `requireReadable`. Nothing is cached here, so each call asks the server again.
 */
import { SERVER_ENV } from '@/platform/configuration'
import { getMerchantId, isPartnerPlatform, user, type Code } from '@/session/user'
import { tokenAndOrgid } from './backend/backendQuery'
import { encode, encodeForm } from './backend/formEncoding'
import { send } from './backend/http'
import { isCode, requireReadable, type Fields, type RequestFields, type ServerReply } from './backend/reply'
import type { Banner } from './replies/merchant'
import type { Speaker } from './replies/payments'
import type { StaffInfo } from './replies/staff'

/**
 * `query` is appended as it is, behind what `tokenAndOrgid` gives, so it has to start with "&" and
 * its values must be encoded by the caller.
 */
async function post<Body>(host: 'PRO' | 'KORVEL', path: string, fields: Fields = {}, query = '') {
  const address = `${SERVER_ENV.get(host)}/api${path}${tokenAndOrgid()}${query}`
  const contentType = 'application/x-www-form-urlencoded'
  return requireReadable<ServerReply<Body>>(
    await send(address, { method: 'POST', body: encodeForm(fields), contentType }),
  )
}

/** One row of the catalogue. `Body` names what callers read of the reply. */
const operation =
  <Body = {}, Request extends Fields | void = Fields | void>(host: 'PRO' | 'KORVEL', path: string) =>
  (fields: Request) =>
    post<Body>(host, path, { ...fields })

/** The settings of a merchant or a store, by name. */
export interface SettingsReply {
  /**
   * A name that the reply lacks reads as undefined, so callers have to allow for a missing
   * setting.
   */
  data: Record<string, string | undefined>
}

/**
 * Stands outside `MerchantService` because `queryConfig` calls it too.
 */
const queryStoreConfig = operation<SettingsReply>('KORVEL', '/queryTerminalInvoiceConfig')

/** A merchant without stores has the text "null" or an empty record for their store's id. */
export const isStore = (id: unknown): id is Code => isCode(id) && id !== 'null'

/**
 * The store id decides the path: with "null" or none, only `merchant_id` goes out and the
 * merchant's own settings change. `fields` is spread last, so a member named `merchant_id` or
 * `store_id` would replace the id given here.
 */
const update = (merchant_id: Code, storeId: Code | undefined, fields: Fields) =>
  isStore(storeId)
    ? post<SettingsReply>('PRO', '/posPlat/merchant/store/updateconfig', { merchant_id, store_id: storeId, ...fields })
    : post<SettingsReply>('PRO', '/posPlat/merchant/updateconfig', { merchant_id, ...fields })

/** Settings of merchants and stores that the server keeps. Its promises reject without a readable response. */
export const MerchantService = {
  queryConfig(merchantId: Code, storeId?: Code): Promise<ServerReply<SettingsReply>> {
    if (!isStore(storeId))
      return post<SettingsReply>('PRO', '/posPlat/merchant/config', {}, `&merchant_id=${encode(merchantId)}`)
    // On the partner platform the store's query names one setting, `vovudoru_invoice_device`.
    if (isPartnerPlatform())
      return post<SettingsReply>(
        'PRO',
        '/posPlat/merchant/store/queryconfig',
        {},
        `&name=vovudoru_invoice_device&store_id=${encode(storeId)}`,
      )
    // Here `storeId` has only chosen the route: both ids that are sent come from the session, not
    // from the arguments.
    return queryStoreConfig({ merchantId: getMerchantId(), terminal_key: user().storeId })
  },
  saveConfig: (merchantId: Code, name: string, value: string, storeId?: Code) =>
    update(merchantId, storeId, { name, value }),
  /** Saves several settings at once, by name. */
  saveConfigNew: (merchantId: Code, values: Record<string, unknown>, storeId?: Code) =>
    update(merchantId, storeId, { update: values }),

  getBannerUrl: operation('KORVEL', '/bizApp/advert/detail'),
  getBannerWithPolicyUrl: operation<{ result: Banner[] }>('KORVEL', '/bizApp/advert/query'),
  queryTaxReduction: operation('KORVEL', '/merchant/queryTaxReduction'),
  queryStoreConfig,
  queryCloudspeakersConfig: operation<{ result: { data?: Speaker[] } }>('PRO', '/cloudspeakers/queryDevices'),
  bindCloudspeakers: operation<{}, RequestFields<'merchantId sn'>>('PRO', '/cloudspeakers/bindCloudspeakers'),
  setPushStatus: operation<{}, RequestFields<'merchantId sn pushStatus'>>('PRO', '/cloudspeakers/setPushStatus'),
  getMerchantConfigInfo: operation<{ result: { channels_info?: { otherConfig?: Code } } }>(
    'KORVEL',
    '/vovudOru/getMerchantConfigInfo',
  ),
  getStoreManager: operation('KORVEL', '/pos/store/getStoreManager'),
  getStaffInfo: operation<{ result: StaffInfo }>('KORVEL', '/vovudOru/getStaffInfo'),
}
