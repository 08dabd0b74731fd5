import { computed, reactive, shallowRef } from 'vue'
import { askBackEnd, type GatewayLog } from '@/invoiceGateway/askBackEnd'
import { twinFormOf } from '@/invoiceGateway/askTwin'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import type { Failure } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { PercentValue } from '@/ui/amounts'
import { NOTICE } from '@/ui/popups'
import { uniqueRates, ratesWithPolicy, ZERO_RATE } from '../rates'
import { newGoodsInput, type GoodsInput } from './goodsSetting'

interface PreferentialPolicy {
  YHZCMC: string
  /** The rates that it brings, as percentages joined by "、". */
  SL: string
}

const ZERO_RATE_KINDS = [
  { value: '', text: '正常税率' },
  { value: '1', text: '出口免税和其他免税优惠政策' },
  { value: '2', text: '不征增值税' },
  { value: '3', text: '普通零税率' },
]

const UNUSABLE_POLICY = '按5%简易征收减按1.5%计征'

/** What differs between adding goods and changing them. */
interface Variant {
  scene: string
  policiesFailed: string
  /** Whether "请选择" stands before the rates. */
  offersNoRate: boolean
  /** Whether "不使用优惠政策" takes the policy's rates away again. */
  resetsRates: boolean
  /** The rate after going back to "正常税率". */
  normalRate: () => string
}

/** The form of the add screen and of the change screen. */
export function goodsForm({ scene, policiesFailed, offersNoRate, resetsRates, normalRate }: Variant) {
  const input = reactive(newGoodsInput({}))
  const policies = shallowRef<PreferentialPolicy[]>([])
  const rates = shallowRef<string[]>([])
  let baseRates: string[] = []

  async function fetchPolicies(): Promise<void> {
    const answer = await askBackEnd(InvoiceService.getPreferentialpolicy, undefined, {
      loading: '数据请求中...',
      alert: NOTICE,
      words: { refused: '网络请求失败' },
      log: { title: policiesFailed, description: '网络请求失败', scene },
    })
    if (answer.outcome === 'done') policies.value = asList(answer.reply.data)
  }

  /** Starts over with these values. */
  function begin(values: GoodsInput, base: string[]): void {
    Object.assign(input, values)
    rates.value = baseRates = base
    void fetchPolicies()
  }

  // The picker also emits when the same option is chosen again, which must change nothing.
  function mslxSelectChange(mslx: string): void {
    if (mslx !== input.mslx) Object.assign(input, { mslx, sl: mslx ? ZERO_RATE : normalRate() })
  }

  function yhlxSelectChange(yhlx: string): void {
    if (yhlx === input.yhlx) return
    Object.assign(input, { yhlx, syyh: yhlx ? 'Y' : 'N' })
    if (!yhlx && !resetsRates) return
    rates.value = ratesWithPolicy(baseRates, policies.value.find(({ YHZCMC }) => YHZCMC === yhlx)?.SL)
    input.kysl = rates.value.join('、')
  }

  return reactive({
    input,
    begin,
    rate: computed({
      get: () => (input.sl && rates.value.find((rate) => Number(rate) === Number(input.sl))) || input.sl,
      set: (sl) => (input.sl = sl),
    }),
    rateText: computed(() => (input.sl ? PercentValue(input.sl) : '')),
    rateOptions: computed(() => [
      ...(offersNoRate ? [{ value: '', text: '请选择' }] : []),
      ...uniqueRates(rates.value).map((value) => ({ value, text: PercentValue(value) })),
    ]),
    zeroRateKind: computed({ get: () => input.mslx, set: mslxSelectChange }),
    zeroRateOptions: ZERO_RATE_KINDS,
    policy: computed({ get: () => input.yhlx, set: yhlxSelectChange }),
    policyOptions: computed(() => [
      { value: '', text: '不使用优惠政策' },
      ...policies.value.map(({ YHZCMC }) => ({ value: YHZCMC, text: YHZCMC, disabled: YHZCMC === UNUSABLE_POLICY })),
    ]),
  })
}

export type GoodsForm = ReturnType<typeof goodsForm>

export const savesAsJson = () => twinFormOf('SPBMSZ') === 'json'

/** The log entry of a failed save. A JSON platform's refusal is logged under its own text. */
export function saveLog(failure: Failure, title: string, scene: string): GatewayLog {
  if (!savesAsJson()) return { title, scene, sentAs: 'spbmszXml' }
  return { title: (failure.outcome === 'refused' && failure.reason) || title, scene, level: 5, sentAs: 'SPBMSZObj' }
}
