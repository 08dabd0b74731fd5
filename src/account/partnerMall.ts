import { getAppEntryList } from '@/guards/entries'
import { LocalStore } from '@/platform/LocalStore'
import { isDone, request, type ServerReply } from '@/services/backend/RequestSrvData'
import { SERVER_ENV } from '@/services/configuration'
import { thisSession } from './session'
import { isOwnPlatform, user, type Code } from './user'

/** What became of the last sign-on. The mall's pages are opened with the token. */
interface CrispelStore {
  code: 0 | 1
  token?: string
}

/** Signs the merchant on at the partner mall; the home page's entries are fetched afterwards in any case. */
export async function loginCrispelStore(merchantId: Code): Promise<void> {
  const same = thisSession()
  const { merchantId: outMerchantId, tel, merchant_info } = user()
  const userProperty = LocalStore.getObject<{ operator_info: { mobile: string } }>('userProperty')
  let outcome: CrispelStore = { code: 0 }
  if (isOwnPlatform() && Object.keys(userProperty).length) {
    const bizmobile = userProperty.operator_info?.mobile ?? ''
    // The mall calls it a taxpayer number, but knows the merchant by the phone.
    const reply = await sendCrispelStore({ outMerchantId, nsrsbh: tel, bizmobile, nsrmc: merchant_info?.name })
    if (!same()) return
    if (isDone(reply)) outcome = { code: 1, token: reply.token }
  }
  LocalStore.setObject('crispelStore', outcome)
  void getAppEntryList(merchantId)
}

/** A build without the mall's host fails as without a connection. */
function sendCrispelStore(body: Record<string, unknown>): Promise<ServerReply<{ token: string }>> {
  const host = SERVER_ENV.get('HOSTKRS')
  const { code, token = '' } = LocalStore.getObject<CrispelStore>('crispelStore')
  return request(host && `${host}/api/jsqdmall/rizi/register`, {
    method: 'POST',
    body: JSON.stringify(body),
    contentType: 'application/json;charset=utf-8',
    headers: { Authorization: code === 1 ? token : '' },
  })
}
