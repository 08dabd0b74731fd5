/*
 * Connects stores with take-out platforms and with Dada, and reports the state of a merchant's
 * take-out service. Bindings are kept in two tables by store id, in which store 301 starts out
 * bound. Every way of binding first goes through opensService, which both checks that the store
 * exists and opens its owner's service if needed. The platforms are bound through web pages with a
 * confirmation step, Dada through plain requests.
 */
import type { Fields } from '../fields.ts'
import { merchantAccount } from '../merchantData.ts'
import { setStatus, statusOf } from '../serviceStatus.ts'
import { storesOf } from '../stores.ts'
import type { Answer, Subject } from '../subject.ts'
import { merchantOf } from '../taxDevice/device.ts'

/**
 * Spread beneath a store's own bindings, so that a platform it isn't bound to appears as null and
 * not as a missing field.
 */
const UNBOUND = { meituanStoreId: null, elemeShopId: null, weimoStoreId: null, shunfengShopId: null }
const NO_STORE = { code: 1, errmsg: '门店不存在' }
const NOT_BOUND = { code: 1, errmsg: '该门店未绑定达达' }

const html = (body: string) =>
  new Response(`<!doctype html><meta name="viewport" content="width=device-width">${body}`, {
    headers: { 'Content-Type': 'text/html; charset=utf-8' },
  })

/** The status of the take-out service, and the stores' bindings to the platforms and to Dada. */
export const takeOutService: Subject = ({ accounts }) => {
  const platforms: Record<string, Fields> = { 301: { meituanStoreId: 'MT301', elemeShopId: 'EL301' } }
  const dada: Record<string, Fields | undefined> = {
    301: { dadaId: '73753', dadaShopId: '11047059', dadaFullName: '宁波晨光便利店有限公司' },
  }

  // Store ids are compared as texts, and the owner is found by going through the stores of each
  // account.
  const ownerOf = (storeId: string) =>
    accounts.find((account) => storesOf(accounts, merchantOf(account)).some(({ storeid }) => `${storeid}` === storeId))

  /** A merchant's first binding opens the service. False for a store that doesn't exist. */
  function opensService(storeId: string): boolean {
    const owner = ownerOf(storeId)
    // Only status 98 is moved to 2. With any other status a further binding leaves the service as
    // it is.
    if (owner && statusOf(owner, 'third').status === 98) setStatus(owner, 'third', 2)
    return !!owner
  }

  const bindingPage =
    (idField: string, storeField: string): Answer =>
    ({ [storeField]: storeId, confirmed }, { url }) => {
      // The first visit only shows a link to the same address with confirmed added. The link
      // starts with the query, so the browser keeps the path, and following it does the binding.
      if (!confirmed) return html(`<a href="${new URL(url).search}&confirmed=1">完成绑定</a>`)
      if (!opensService(storeId)) return new Response(NO_STORE.errmsg, { status: 404 })
      // The old entry is spread first to keep the other platforms. Binding 301 to weimo adds
      // weimoStoreId P301 beside MT301 and EL301.
      platforms[storeId] = { ...platforms[storeId], [idField]: `P${storeId}` }
      return html('绑定成功')
    }

  function saveDada({ quendalStoreId, dada_id, dada_shop_id, dada_full_name }: Fields) {
    // Checked before the write, so an unknown store leaves no entry behind.
    if (!opensService(quendalStoreId)) return NO_STORE
    dada[quendalStoreId] = { dadaId: dada_id, dadaShopId: dada_shop_id, dadaFullName: dada_full_name }
    return { code: 0 }
  }

  return {
    '/api/merchant/app/order/status'({ merchantArr }) {
      const account = merchantAccount(accounts, merchantArr?.[0])
      if (!account) return { code: 1, des: '商户不存在' }
      const { status, caption } = statusOf(account, 'third')
      return { code: 0, result: { orderStatusValue: status, orderStatusStr: caption } }
    },
    '/api/bizApp/merchant/stores': ({ unionStoreId: id }) =>
      ownerOf(id)
        ? { code: 0, result: { list: [{ ...UNBOUND, ...platforms[id], dadaShopId: dada[id]?.dadaShopId ?? null }] } }
        : NO_STORE,

    '/binding/meituan/bindOrder': bindingPage('meituanStoreId', 'unionStoreId'),
    '/binding/eleme/bindpage': bindingPage('elemeShopId', 'unionStoreId'),
    '/binding/weimo/address': bindingPage('weimoStoreId', 'quendalStoreId'),

    '/api/bizApp/dada/getDadaConfig': ({ unionStoreId }) => ({ code: 0, dadaconfig: dada[unionStoreId] ?? null }),
    '/api/bizApp/dada/bind': (fields) =>
      dada[fields.quendalStoreId] ? { code: 1, errmsg: '该门店已绑定达达' } : saveDada(fields),
    '/api/bizApp/dada/modify': (fields) => (dada[fields.quendalStoreId] ? saveDada(fields) : NOT_BOUND),
    '/api/bizApp/dada/cancel'({ quendalStoreId }) {
      if (!dada[quendalStoreId]) return NOT_BOUND
      // Leaves the key with no value, which the other requests treat as unbound, so the store can
      // be bound again. The service's status isn't taken back.
      dada[quendalStoreId] = undefined
      return { code: 0 }
    },
  }
}
