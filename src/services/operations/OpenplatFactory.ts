import { operation } from './operation'

/** Authorisations that the merchant grants to other apps. */
export const OpenplatFactory = {
  getAuthList: operation('getMerchantAuth'),
  updateStatusAuth: operation('updateAtuhStatus'),
  updateStatusAuthByPosPlat: operation('updateStatusAuthByPosPlat'),
  getUnAuthList: operation('getMerchantUnAuth'),
}
