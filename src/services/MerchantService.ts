import type { Code } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { SERVER_ENV } from './configuration'
import { encodeForm } from './formEncoding'
import { send } from './http'
import type { Fields, ServerReply } from './RequestSrvData'

type Answer = Promise<ServerReply>
const notBuilt = (_fields?: Fields): Answer => Promise.reject(new Error('not built yet'))

/** Settings of merchants and stores that the server keeps. Its promises reject when there's no answer. */
export const MerchantService = {
  queryConfig: (_merchantId: Code, _storeId?: Code): Answer => notBuilt(),
  saveConfig: (_merchantId: Code, _name: string, _value: string, _storeId?: Code): Answer => notBuilt(),
  saveConfigNew: (_merchantId: Code, _update: Record<string, unknown>, _storeId?: Code): Answer => notBuilt(),
  getBannerUrl: notBuilt,
  getBannerWithPolicyUrl: notBuilt,
  queryTaxReduction: notBuilt,
  queryStoreConfig: notBuilt,
  queryCloudspeakersConfig: notBuilt,
  bindCloudspeakers: notBuilt,
  setPushStatus: notBuilt,
  getMerchantConfigInfo: notBuilt,
  getStoreManager: notBuilt,
  getStaffInfo: (fields: Fields = {}): Answer => {
    const query = encodeForm({ token: SERVER_ENV.get('TOKEN'), orgid: LocalStore.getObject('orginfo').orgid })
    return send(`${SERVER_ENV.get('KORVEL')}/api/vovudOru/getStaffInfo?${query}`, {
      method: 'POST',
      body: encodeForm(fields),
      contentType: 'application/x-www-form-urlencoded',
    }) as Answer
  },
}
