/*
 * Drives the application form: it offers the invoice kinds and agents found by the earlier check,
 * validates the entries and sends the application. `sendApplication` may report that an earlier
 * application went through instead, and the steps after it depend on that. `unsettled` mirrors an
 * application whose outcome is unknown and feeds the warning.
 */
import { computed, reactive, shallowRef } from 'vue'
import type { Agent, ApprovedKind } from '@/invoiceGateway/documents/stockReplies'
import { asList } from '@/services/backend/asList'
import { thisSession } from '@/session/session'
import { getMerchantId, isOtherMerchant, platformMerchantId, type Code } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { back, onEnter, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { noChoice } from '../shared'
import type { HandOff } from './handOff'
import { sendApplication, subjectOf, unsettledApplication, uploadCopy, type NamedAgent } from './sendApplication'

const USUAL_KIND = '11'
const NO_AGENT = -1

export function onlineApplySubmitCtrl({ fpslobj }: { fpslobj?: HandOff }) {
  const { jsbh = '', fplx: fplxdm = '', nsrsbh, pzhdxx, jbrxx } = fpslobj ?? {}
  const isOpen = whileOpen()

  // Only kinds approved for the invoice type of this application are offered.
  const kinds = asList<ApprovedKind>(pzhdxx?.group)
    .filter((kind) => textOf(kind.fplxdm) === fplxdm)
    .map(({ fpzldm, fpzlmc, mcfpxe }) => ({ value: textOf(fpzldm), text: textOf(fpzlmc), limit: textOf(mcfpxe) }))
  // Where a kind is listed twice, the last entry's limit counts.
  const limitOf = (fpzldm: string) => kinds.filter(({ value }) => value === fpzldm).pop()?.limit
  const agents = asList<Agent>(jbrxx).map(({ jbrxm, zjlx, zjhm }): NamedAgent => ({
    jbrxm: textOf(jbrxm),
    zjlx: textOf(zjlx),
    zjhm: textOf(zjhm),
  }))

  // A function, so that each entry gets a fresh `formId`.
  const emptyForm = () => ({
    formId: String(Math.random()),
    fpzldm: USUAL_KIND,
    mcfpxe: limitOf(USUAL_KIND) ?? '--',
    agent: NO_AGENT,
    zjlx: '',
    zjhm: '',
    slsl: '',
    slsm: '',
  })
  const form = reactive(emptyForm())
  const unsettled = shallowRef(unsettledApplication(jsbh))
  onEnter(() => Object.assign(form, emptyForm()))

  function selectFpzl(code: Code): void {
    form.fpzldm = String(code)
    // A kind without a known limit, such as the empty choice, leaves the former limit standing.
    form.mcfpxe = limitOf(form.fpzldm) ?? form.mcfpxe
  }

  /** By the index in the list: two agents may have the same name. */
  function selectJbr(place: Code): void {
    form.agent = Number(place)
    // The placeholder is -1, which finds no agent; the old document fields then stay, and
    // `isComplete` stops the form by the missing name.
    const { zjlx, zjhm } = agents[form.agent] ?? form
    Object.assign(form, { zjlx, zjhm })
  }

  const isComplete = () =>
    passes(
      [form.fpzldm, '请选择发票种类'],
      [agents[form.agent]?.jbrxm && form.zjlx && form.zjhm, '请选择经办人'],
      [form.slsl, '申领数量不能为空'],
      [/^0*[1-9]\d*$/.test(form.slsl), '请输入正确的申领数量'],
      // A limit that is no number stops nothing.
      [!(Number(form.slsl) > parseInt(form.mcfpxe, 10)), '申领数量不能超过限额'],
      [form.slsm, '申领说明不能为空'],
    )

  const submitApply = once(async () => {
    if (!isComplete()) return
    // Read before the first await, because the session or merchant may change while the request
    // runs.
    const [same, owner, unionMerchantId] = [thisSession(), getMerchantId(), platformMerchantId()]
    const found = await withLoading('提交中...', () => sendApplication({ ...form, jsbh, fplxdm, agents }))
    // Read again even when nothing was found, so that the warning follows the attempt just made.
    unsettled.value = unsettledApplication(jsbh)
    if (!found) return
    const { accepted, isOther } = found
    await showAlert(isOther ? `上次申领（${accepted.slsl} 份）已成功，本次未提交` : '申领成功')
    if (!isOtherMerchant(owner)) await uploadCopy(accepted, unionMerchantId)
    // After an earlier application was reported, this one has not been sent, so the form stays
    // open for another try.
    if (!isOther && same() && isOpen()) await back(2)
  }, subjectOf(jsbh))

  return {
    facts: [
      { label: '纳税人识别号', value: textOf(nsrsbh), missing: '' },
      { label: '机身编号', value: jsbh, missing: '' },
      { label: '发票类型名称', value: '电子发票' },
    ],
    form,
    kindOptions: [noChoice('请选择发票种类'), ...kinds],
    agentOptions: [
      { text: '请选择经办人', value: NO_AGENT },
      ...agents.map(({ jbrxm }, value) => ({ text: jbrxm, value })),
    ],
    warning: computed(() => unsettled.value && `上次申领（${unsettled.value.amount} 份）结果未知，提交时先查询`),
    // Keeps the dot so that '1.5' is refused by the check instead of turning into 15.
    asQuantity: (text: string) => text.replace(/[^\d.]/g, ''),
    selectFpzl,
    selectJbr,
    submitApply,
  }
}
