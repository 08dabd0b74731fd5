/*
 * Drives the screen that changes one of the goods on the stored device. The goods form starts from
 * a copy of the record handed to the screen, and `saveSPBM` sends its input through `changeGoods`.
 * The screen closes after a save if the request succeeded and the same account is still signed in
 * when the success alert is closed.
 */
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { back, onEnter } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { showSuccess } from '../../showSuccess'
import { changeGoods, type GoodsRecord } from '../goods'
import { usableRates, writtenRate } from '../rates'
import { goodsForm, saveLog, savesAsJson } from './goodsForm'
import { changeOf, inputOf } from './goodsSetting'

const scene = 'invoiceSPBMDetailCtrl'
const SAVE_FAILED = '发票商品修改保存失败'

export function invoiceSPBMDetailCtrl(params: { goods?: GoodsRecord }) {
  // Spreading absent goods gives an empty object, so reading `goods.spbmjc` below doesn't throw
  // before `onEnter` goes back.
  const goods = { ...params.goods } as GoodsRecord
  const form = goodsForm({
    scene,
    policiesFailed: '发票商品修改获取岫联平台优惠政策失败',
    offersNoRate: false,
    resetsRates: false,
    normalRate: () => writtenRate(goods.sl),
  })

  // A page that was loaded anew on this screen has no goods to change.
  onEnter(() => (params.goods ? form.begin(inputOf(goods), usableRates(goods.kysl)) : back()))

  const saveSPBM = once(async () => {
    const answer = await changeGoods(changeOf(storedDevice().device ?? '', goods, form.input), {
      loading: '保存中...',
      alert: NOTICE,
      log: (failure) => ({
        ...saveLog(failure, SAVE_FAILED, scene),
        ...(failure.outcome === 'lost' && !savesAsJson() && { description: SAVE_FAILED }),
      }),
    })
    if (answer.outcome === 'done' && (await showSuccess('保存成功'))) await back()
  })

  return { form, shortName: goods.spbmjc, saveSPBM }
}
