/*
 * Gives the stores of a merchant, from a small table or made up from its account. Both routes, and
 * the staff routes when they look up a store's name, go through storesOf, so they agree on ids and
 * names.
 */
import { merchantAccount } from './merchantData.ts'
import type { Account } from './shop.ts'
import type { Subject } from './subject.ts'

const STORES: Record<string, Record<number, string>> = {
  1000101: { 301: '晨光便利店（灵桥店）', 302: '晨光便利店（鼓楼店）' },
  1000021: { 321: '三江烟酒行（天一店）' },
  800301: { 40301: '海风茶馆（老外滩店）', 40302: '海风茶馆（月湖店）' },
}

/** A merchant who isn't in the table has one store. */
export function storesOf(accounts: Account[], merchantId: unknown): { storeid: number; storename: string }[] {
  // The account is looked up first, so an id without one gets no stores, even if the table has it.
  const record = merchantAccount(accounts, merchantId)?.record
  if (!record) return []
  // Merchant 1000005 gets the one store 10000051, named after its shop.
  const stores = STORES[String(merchantId)] ?? {
    [`${merchantId}1`]: `${record.merchant_info?.name ?? record.name}（总店）`,
  }
  return Object.entries(stores).map(([id, storename]) => ({ storeid: Number(id), storename }))
}

export const stores: Subject = ({ accounts }) => ({
  '/api/bizApp/getThirdStore': ({ mid }) => ({ code: 0, result: storesOf(accounts, mid) }),
  '/api/user/stores/mng': ({ merchantid }) => ({
    code: 0,
    rows: storesOf(accounts, merchantid).map(({ storeid, storename }, at) => ({
      storeId: storeid,
      storeName: storename,
      contacts: '店长',
      mobile: `1390000010${at}`,
      address: `宁波市海曙区中山路 ${at + 18} 号`,
    })),
  }),
})
