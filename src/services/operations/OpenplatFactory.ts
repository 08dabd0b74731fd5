import type { Named } from '../backend/reply'
import type { ListedAuth } from '../replies/merchant'
import { operation } from './operation'

/** Authorisations that the merchant grants to other apps. */
export const OpenplatFactory = {
  getAuthList: operation<{ result: ListedAuth[] }>('getMerchantAuth'),
  updateStatusAuth: operation<{}, Named<'merchantId appId status'>>('updateAtuhStatus'),
  updateStatusAuthByPosPlat: operation<{}, Named<'id merchantId appId status'>>('updateStatusAuthByPosPlat'),
  getUnAuthList: operation<{ result: ListedAuth[] }>('getMerchantUnAuth'),
}
