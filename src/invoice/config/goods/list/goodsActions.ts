/*
 * Deletes goods and changes which of them is the default, on behalf of the goods list. For a store
 * employee the default is a setting in the back end; for other users it is changed by a request
 * about the device's goods. Both kinds of request end in `reported`, whose result tells the list
 * whether to load again.
 */
import type { GatewayLog } from '@/invoiceGateway/askBackEnd'
import { twinFormOf } from '@/invoiceGateway/askTwin'
import type { AskResult, Failure } from '@/services/ask'
import { askConfirm, NOTICE } from '@/ui/popups'
import { showSuccess } from '../../showSuccess'
import { deleteGoods, goodsRequest, isStoreEmployee, setDefaultGoods, setStoreDefaultGoods } from '../goods'
import type { ListedGoods } from './goodsOrder'

// Each action asks, sends and reports by itself. It resolves with whether the list has to be loaded again.

const log = (title: string, more: Partial<GatewayLog>): GatewayLog => ({
  title,
  scene: 'invoiceSPBMConfigCtrl',
  level: 5,
  ...more,
})

const referTo = (jsbh: string, goods: ListedGoods) => ({ request: JSON.stringify(goodsRequest(jsbh, goods)) })

/**
 * Also false when the account changed while the success alert was open, so the list isn't loaded
 * again for another user.
 */
const reported = (answer: AskResult<unknown>, success: string) => answer.outcome === 'done' && showSuccess(success)

function updateStoreDefaultGoods(goods: ListedGoods | undefined, loading: boolean) {
  const title = '门店发票商品设置默认失败'
  return setStoreDefaultGoods(goods, {
    loading,
    alert: NOTICE,
    words: { refused: '网络请求失败' },
    log: log(title, { description: title, sentAs: 'request' }),
  })
}

export async function deleteSPBM(jsbh: string, goods: ListedGoods): Promise<boolean> {
  if (!(await askConfirm(`确认删除${goods.spmc}商品`, { personal: true }))) return false
  const title = '发票商品删除失败'
  const isJsonRefusal = (failure: Failure) => twinFormOf('SPBMSC') === 'json' && 'errmsg' in failure
  const answer = await deleteGoods(jsbh, goods, {
    loading: '删除中...',
    alert: NOTICE,
    // The log entry depends on the failure: a JSON refusal with an `errmsg` gets the title as its
    // description, other failures get none.
    log: (failure) =>
      log(title, { description: isJsonRefusal(failure) ? title : undefined, refer: referTo(jsbh, goods) }),
  })
  // The store's default refers to goods by their code, so it is cleared once those goods are
  // deleted. This isn't awaited, and its outcome doesn't change what is reported for the deletion.
  if (answer.outcome === 'done' && goods.isStoreDefault) void updateStoreDefaultGoods(undefined, false)
  return reported(answer, '删除成功')
}

export async function setMRZ(jsbh: string, goods: ListedGoods): Promise<boolean> {
  // Read once, before the question, so that the default named in the question is the one that gets
  // changed.
  const forStore = isStoreEmployee()
  const question = `确认将${goods.spmc}设为${forStore ? '门店' : ''}默认商品?`
  if (!(await askConfirm(question, { personal: true }))) return false
  if (forStore) return reported(await updateStoreDefaultGoods(goods, true), '设置成功')
  const title = '发票商品设置默认失败'
  const answer = await setDefaultGoods(jsbh, goods, {
    loading: true,
    alert: NOTICE,
    log: log(title, { description: twinFormOf('SPBMMRZ') === 'json' ? title : undefined, refer: referTo(jsbh, goods) }),
  })
  return reported(answer, '设置成功')
}

export const unsetStoreDefaultGoods = async () => reported(await updateStoreDefaultGoods(undefined, true), '设置成功')
