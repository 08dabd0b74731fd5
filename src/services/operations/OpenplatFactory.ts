import type { ListedAuth } from '@/home/authorisations/authorisations'
import { operation } from './operation'

/** Authorisations that the merchant grants to other apps. */
export const OpenplatFactory = {
  getAuthList: operation<{ result: ListedAuth[] }>('getMerchantAuth'),
  updateStatusAuth: operation('updateAtuhStatus'),
  updateStatusAuthByPosPlat: operation('updateStatusAuthByPosPlat'),
  getUnAuthList: operation<{ result: ListedAuth[] }>('getMerchantUnAuth'),
}
