import type { Store } from '@/merchant/stores'
import { encode } from '@/services/backend/formEncoding'
import { PAGES } from '@/services/backend/RequestSrvData'
import type { StoreBindings } from '@/services/replies/onboarding'
import { unionMerchantId } from '@/session/user'

export interface TakeOutPlatform {
  name: string
  /** The background and the text colour of its icon. */
  colours: [string, string]
  /** Set in a store's bindings when the store is bound to this platform. */
  idField: keyof StoreBindings
  /** The address of the page on which a store is bound. Dada has a screen in the app instead. */
  bindingPage?: (store: Store) => string
}

const address = (page: string, query: Record<string, unknown>) =>
  `${page}?${Object.entries(query)
    .map(([name, value]) => `${name}=${encode(value ?? '')}`)
    .join('&')}`

export const TAKE_OUT_PLATFORMS: TakeOutPlatform[] = [
  {
    name: '美团',
    colours: ['#ffd100', '#222'],
    idField: 'meituanStoreId',
    bindingPage: ({ unionStoreId, name }) =>
      address(PAGES.order_meituan, { unionMerchantId: unionMerchantId(), unionStoreId, storename: name }),
  },
  {
    name: '饿了么',
    colours: ['#0070d2', '#fff'],
    idField: 'elemeShopId',
    bindingPage: ({ unionStoreId }) => address(PAGES.order_elme, { unionStoreId }),
  },
  {
    name: '微盟',
    colours: ['#2b3a67', '#fff'],
    idField: 'weimoStoreId',
    bindingPage: ({ unionStoreId }) =>
      address(PAGES.order_weimob, { quendalMerchantId: unionMerchantId(), quendalStoreId: unionStoreId }),
  },
]

export const DADA: TakeOutPlatform = { name: '达达', colours: ['#0b7285', '#fff'], idField: 'dadaShopId' }
