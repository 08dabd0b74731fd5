import { getMerchantId, isPartnerPlatform, user, type Code } from '@/account/user'
import { tokenAndOrgid } from './backend/backendQuery'
import { encode, encodeForm } from './backend/formEncoding'
import { send } from './backend/http'
import type { Fields, ServerReply } from './backend/RequestSrvData'
import { SERVER_ENV } from './configuration'

function post(host: 'PRO' | 'KORVEL', path: string, fields: Fields = {}, query = ''): Promise<ServerReply> {
  const address = `${SERVER_ENV.get(host)}/api${path}${tokenAndOrgid()}${query}`
  const contentType = 'application/x-www-form-urlencoded'
  return send(address, { method: 'POST', body: encodeForm(fields), contentType }) as Promise<ServerReply>
}

const operation = (host: 'PRO' | 'KORVEL', path: string) => (fields?: Fields) => post(host, path, fields)

const queryStoreConfig = operation('KORVEL', '/queryTerminalInvoiceConfig')

/** A merchant without stores has the text "null" or an empty record for their store's id. */
export const isStore = (id: unknown): id is Code => /^(string|number)$/.test(typeof id) && id !== '' && id !== 'null'

const update = (merchant_id: Code, storeId: Code | undefined, fields: Fields) =>
  isStore(storeId)
    ? post('PRO', '/posPlat/merchant/store/updateconfig', { merchant_id, store_id: storeId, ...fields })
    : post('PRO', '/posPlat/merchant/updateconfig', { merchant_id, ...fields })

/** Settings of merchants and stores that the server keeps. Its promises reject when there's no answer. */
export const MerchantService = {
  queryConfig(merchantId: Code, storeId?: Code): Promise<ServerReply> {
    if (!isStore(storeId)) return post('PRO', '/posPlat/merchant/config', {}, `&merchant_id=${encode(merchantId)}`)
    if (isPartnerPlatform())
      return post(
        'PRO',
        '/posPlat/merchant/store/queryconfig',
        {},
        `&name=vovudoru_invoice_device&store_id=${encode(storeId)}`,
      )
    return queryStoreConfig({ merchantId: getMerchantId(), terminal_key: user().storeId })
  },
  saveConfig: (merchantId: Code, name: string, value: string, storeId?: Code) =>
    update(merchantId, storeId, { name, value }),
  /** Saves several settings at once, by name. */
  saveConfigNew: (merchantId: Code, values: Record<string, unknown>, storeId?: Code) =>
    update(merchantId, storeId, { update: values }),

  getBannerUrl: operation('KORVEL', '/bizApp/advert/detail'),
  getBannerWithPolicyUrl: operation('KORVEL', '/bizApp/advert/query'),
  queryTaxReduction: operation('KORVEL', '/merchant/queryTaxReduction'),
  queryStoreConfig,
  queryCloudspeakersConfig: operation('PRO', '/cloudspeakers/queryDevices'),
  bindCloudspeakers: operation('PRO', '/cloudspeakers/bindCloudspeakers'),
  setPushStatus: operation('PRO', '/cloudspeakers/setPushStatus'),
  getMerchantConfigInfo: operation('KORVEL', '/vovudOru/getMerchantConfigInfo'),
  getStoreManager: operation('KORVEL', '/pos/store/getStoreManager'),
  getStaffInfo: operation('KORVEL', '/vovudOru/getStaffInfo'),
}
