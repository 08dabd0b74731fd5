import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { request } from '@/services/backend/RequestSrvData'
import { isOwnPlatform, user, type Code } from '@/session/user'
import { getAppEntryList } from './appEntries'

/** The result of the last sign-on. The mall's pages are opened with the token. */
interface CrispelStore {
  code: 0 | 1
  token?: string
}

const storedSignOn = () => LocalStore.getObject<CrispelStore>('crispelStore')

/** Signs the merchant on at the partner mall; the home page's entries are fetched afterwards in any case. */
export async function loginCrispelStore(merchantId: Code): Promise<void> {
  const { merchantId: outMerchantId, tel, merchant_info } = user()
  const userProperty = LocalStore.getObject<{ operator_info: { mobile: string } }>('userProperty')
  let outcome: CrispelStore = { code: 0 }
  if (isOwnPlatform() && Object.keys(userProperty).length) {
    const bizmobile = userProperty.operator_info?.mobile ?? ''
    // The mall calls it a taxpayer number, but knows the merchant by the phone.
    const answer = await ask(sendCrispelStore({ outMerchantId, nsrsbh: tel, bizmobile, nsrmc: merchant_info?.name }))
    if (answer.outcome === 'dropped') return
    if (answer.outcome === 'done') outcome = { code: 1, token: answer.reply.token }
    // The token of an earlier sign-on is still good.
    if (answer.outcome === 'lost') outcome = { ...outcome, ...storedSignOn() }
  }
  LocalStore.setObject('crispelStore', outcome)
  void getAppEntryList(merchantId)
}

/** A build without the mall's host fails as without a connection. */
function sendCrispelStore(body: Record<string, unknown>) {
  const host = SERVER_ENV.get('HOSTKRS')
  const { code, token = '' } = storedSignOn()
  return request<{ token: string }>(host && `${host}/api/jsqdmall/rizi/register`, {
    method: 'POST',
    body: JSON.stringify(body),
    contentType: 'application/json;charset=utf-8',
    headers: { Authorization: code === 1 ? token : '' },
  })
}
