/*
 * Keeps the goods of the form's device in a shallow reactive object and makes the form's default
 * lines from them. `load` asks for the goods and, where it isn't known yet, for the merchant's
 * `qyxz` at the same time; `takeHeld` then puts what is held for `form.jsbh` into `list`.
 * `loadAndFill` runs `load` under an overlay and goes on to the default lines, which are picked
 * from `goods.list` and so need it filled first.
 */
import { shallowReactive } from 'vue'
import {
  askGoods,
  getStoreDefaultGoods,
  heldGoods,
  isStoreEmployee,
  type GoodsRecord,
} from '@/invoice/config/goods/goods'
import { getMerchantQyxz, is3to1, knowsReducedRate } from '@/merchant/reducedRate'
import { isUnanswered } from '@/services/ask'
import { newInvoicePlat } from '@/session/user'
import { withLoading } from '@/ui/overlay'
import { NOTICE } from '@/ui/popups'
import type { Entry } from '../entry'
import { setLines } from '../lines/formLines'
import { defaultLine, merchantDefaults, storeDefaults, withReducedRate } from './goodsLines'

/** The device's goods, and the default lines that an empty form gets once they have arrived. */
export function useGoodsList({ form, mode, isHeld, isShown }: Entry, getSqsl: () => unknown, takesDefaults: boolean) {
  const goods = shallowReactive({
    list: [] as GoodsRecord[],
    /** Whether the goods for a new form didn't arrive. */
    isMissing: false,
    takeHeld,
    load,
    loadAndFill,
  })

  function takeHeld(): void {
    const held = heldGoods(form.jsbh)
    goods.list = is3to1() ? withReducedRate(held) : held
  }

  /** Whether the response may be used to fill the form. */
  async function load(): Promise<boolean> {
    const [answer] = await Promise.all([
      askGoods(form.jsbh, { wanted: isHeld, alert: NOTICE }),
      knowsReducedRate() || getMerchantQyxz(),
    ])
    // Asked again because the second request may outlast the first, and another form may be held
    // by then.
    if (answer.outcome === 'dropped' || !isHeld()) return false
    takeHeld()
    if (!isUnanswered(answer)) getSqsl()
    return answer.outcome !== 'lost' || (!isUnanswered(answer) && newInvoicePlat())
  }

  async function loadAndFill(): Promise<void> {
    goods.isMissing = false
    // A `kpje` of "0" gives no `requested` but isn't empty either, so that form gets no default
    // lines.
    if (!(await withLoading('商品编码请求中...', load))) goods.isMissing = true
    else if (takesDefaults && (mode.requested || !mode.kpje)) await showMrSP()
  }

  async function defaultGoods(): Promise<GoodsRecord[]> {
    if (!isStoreEmployee()) return merchantDefaults(goods.list)
    const answer = await getStoreDefaultGoods({ wanted: isShown })
    return answer.outcome === 'done' ? storeDefaults(goods.list, answer.reply.bm) : []
  }

  async function showMrSP(): Promise<void> {
    const lines = (await defaultGoods()).map((it) => defaultLine(it, form.fplxdm, mode.kpje))
    // `form.groups` is read after the wait, so lines added in the meantime stay, ahead of the
    // defaults.
    setLines(form, mode, [...form.groups, ...lines])
  }

  return goods
}
