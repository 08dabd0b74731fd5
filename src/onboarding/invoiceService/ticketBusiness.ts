import { computed, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { is, isOwnPlatform } from '@/session/user'
import type { Fact } from '@/ui/Facts.vue'
import { passes } from '@/ui/forms/formRules'
import { go, onEnter, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { applicant, getNsrsbh, NO_TAXPAYER_ID, partnerNsrsbh } from './applicant'
import {
  CLOSED,
  NOT_APPLIED,
  OPENED,
  queryInvoiceStatus,
  updateInvoiceStatus,
  type InvoiceStatus,
} from './invoiceStatus'

export function ticketBusiness() {
  const isOpen = whileOpen()
  const isKorvelStatus = isOwnPlatform()
  const { merchantId, name } = applicant()
  const nsrsbh = shallowRef('')
  const service = shallowRef<InvoiceStatus>()

  async function load(): Promise<void> {
    if (!isOpen()) return
    void getNsrsbh().then((id) => (nsrsbh.value = id))
    service.value = await queryInvoiceStatus()
  }
  onEnter(load)

  function modifyNsrsbh(isModify: boolean): void {
    if (passes([isKorvelStatus || partnerNsrsbh(), NO_TAXPAYER_ID])) void go('ticketApply', { isModify })
  }

  const closeInvoiceService = once(async (opens: boolean) => {
    const [status, word] = opens ? [OPENED, '开通'] : [CLOSED, '关闭']
    const fields = { merchantid: merchantId, status, type: 'invoice' }
    const answer = await ask(AccountCenter.closebussiness(fields), { loading: true })
    if (answer.outcome === 'dropped') return
    const isDone = answer.outcome === 'done'
    void showAlert(isDone ? `发票业务已${word}` : `商户发票业务可能在其他终端上已${word},页面已刷新`)
    if (!isDone || (await updateInvoiceStatus())) await load()
  })

  const facts = computed<Fact[]>(() => [
    { label: '商户编号:', value: merchantId, missing: '' },
    { label: '商户全称:', value: name, missing: '' },
    { label: '纳税人识别号:', value: nsrsbh.value, missing: '--' },
    { label: '开通状态:', value: service.value?.caption, missing: '', strong: true },
  ])

  const actions = computed(() => {
    const hasStatus = (...codes: string[]) => is(service.value?.status, ...codes)
    return [
      { text: '修改', shown: isKorvelStatus && hasStatus(OPENED, CLOSED), run: () => modifyNsrsbh(true) },
      { text: '关闭', shown: hasStatus(OPENED), run: () => closeInvoiceService(false) },
      { text: '开通', shown: hasStatus(CLOSED), isMain: true, run: () => closeInvoiceService(true) },
      { text: '进件', shown: hasStatus(...NOT_APPLIED), isMain: true, run: () => modifyNsrsbh(false) },
    ].filter(({ shown }) => shown)
  })

  return { facts, actions }
}
