/*
 * Runs the screen that adds a goods item under a catalogue code. On entering, it takes the code
 * from `spbmObj` and restarts the form with that code's name and rates. Saving checks the input,
 * sends it with `addGoods` and, once the success message is through, leaves by the same
 * `goBackAdd` that the screen is given.
 */
import { computed, shallowRef } from 'vue'
import { returnCode } from '@/invoiceGateway/returnCode'
import { spbmObj } from '@/invoiceGateway/spbmObj'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { isFailure, type Failure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import type { CommodityCodeItem } from '@/services/replies/invoices'
import { passes } from '@/ui/forms/formRules'
import { back, go, onEnter } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { showSuccess } from '../../showSuccess'
import { addGoods, heldGoods } from '../goods'
import { setFromInvoiceAddGoods } from '../handOver'
import { codeRates, ZERO_RATE } from '../rates'
import { goodsForm, saveLog, savesAsJson } from './goodsForm'
import { additionOf, isPrice, newGoodsInput } from './goodsSetting'

const scene = 'addInvoiceSPBMDetailCtrl'

/**
 * Such a refusal gets its own advice on both kinds of platform and is kept out of the log.
 */
const isZeroPrice = (failure: Failure) => failure.outcome === 'refused' && failure.reply.returncode === '300000'

function adviceOn(failure: Failure): string {
  if (isZeroPrice(failure)) return returnCode.getMsg('060004')
  return savesAsJson() ? failure.text : returnCode.addCustomGoodsError(failure.text)
}

/** `fplxdm` is given when an invoice entry screen lies below. */
export function addInvoiceSPBMDetailCtrl({ fplxdm }: { fplxdm?: string }) {
  // Read at each use, so a save goes to the device stored at that moment.
  const jsbh = () => storedDevice().device ?? ''
  const code = shallowRef<Partial<CommodityCodeItem>>({})
  const takenNames = shallowRef<string[]>([])
  const form = goodsForm({
    scene,
    policiesFailed: '添加自定义商品获取岫联平台优惠政策失败',
    offersNoRate: true,
    resetsRates: true,
    // Going back from a zero-rate kind to the normal one therefore leaves the zero rate in place
    // until another is picked.
    normalRate: () => ZERO_RATE,
  })
  const name = computed(() => form.input.mc.trim())

  onEnter(() => {
    code.value = { ...spbmObj.getter() }
    takenNames.value = heldGoods(jsbh()).map(({ spmc }) => spmc)
    // `code` has to be set first, since both arguments come from it. Anything typed before is
    // replaced at each entry.
    form.begin(newGoodsInput(code.value), codeRates(code.value.ZZSSL))
  })

  function goBackAdd(): Promise<void> {
    // With an invoice entry screen below, the code stays in `spbmObj`; otherwise it is emptied so
    // that it doesn't carry over to the next visit.
    if (!fplxdm) spbmObj.setter({})
    setFromInvoiceAddGoods(!!fplxdm)
    return back()
  }

  const addUserDefinedSPBM = once(async () => {
    // The rate is text, so '0' counts as filled in. The name is measured trimmed, as it is sent,
    // and a length of exactly 100 still passes.
    const isComplete = passes(
      NOTICE,
      [code.value.SPBM, '请选择商品编码'],
      [name.value, '商品名称不能为空'],
      [form.input.sl, '商品税率不能为空'],
      [CommonTools.gblen(name.value) <= 100, '商品名称过长'],
    )
    if (!isComplete) return
    const answer = await addGoods(additionOf(jsbh(), code.value, form.input), {
      loading: '商品数据保存中...',
      log: (failure) => (isZeroPrice(failure) ? undefined : saveLog(failure, '添加自定义商品编码失败', scene)),
    })
    if (isFailure(answer)) CommonTools.showPopup(adviceOn(answer))
    if (answer.outcome === 'done' && (await showSuccess('保存成功'))) await goBackAdd()
  })

  // `isNameTaken` and `isPriceInvalid` don't hold up a save: `additionOf` sends an empty price for
  // one that `isPrice` rejects, such as 1.123456789 with its nine decimals.
  return {
    form,
    shortName: computed(() => (code.value.SPMC ? (code.value.SPBMJC ?? '') : '请选择')),
    isNameTaken: computed(() => !!name.value && takenNames.value.includes(name.value)),
    isPriceInvalid: computed(() => !!form.input.dj && !isPrice(form.input.dj)),
    selectSPBM: () => go('invoiceSPBMList', { pid: '0' }),
    goBackAdd,
    addUserDefinedSPBM,
  }
}
