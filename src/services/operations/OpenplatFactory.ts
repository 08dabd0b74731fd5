import type { RequestFields } from '../backend/reply'
import type { ListedAuth } from '../replies/merchant'
import { operation } from './operation'

/** Authorisations that the merchant grants to other apps. */
export const OpenplatFactory = {
  getAuthList: operation<{ result: ListedAuth[] }>('getMerchantAuth'),
  updateStatusAuth: operation<{}, RequestFields<'merchantId appId status'>>('updateAtuhStatus'),
  updateStatusAuthByPosPlat: operation<{}, RequestFields<'id merchantId appId status'>>('updateStatusAuthByPosPlat'),
  getUnAuthList: operation<{ result: ListedAuth[] }>('getMerchantUnAuth'),
}
