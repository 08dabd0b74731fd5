import { computed, shallowRef, watch } from 'vue'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { QDcontacts } from '@/services/replies/onboarding'
import { isOwnPlatform, user } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { back, onEnter, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { getNsrsbh, partnerNsrsbh } from './applicant'
import { updateInvoiceStatus } from './invoiceStatus'
import { registerForInvoicing } from './submission'

export function ticketApply({ isModify }: { isModify?: boolean }) {
  const isOpen = whileOpen()
  const isKorvelStatus = isOwnPlatform()
  const nsrsbh = shallowRef(isKorvelStatus ? '' : partnerNsrsbh())
  let isTyped = false
  watch(nsrsbh, () => (isTyped = true), { flush: 'sync' })

  const contacts = shallowRef<QDcontacts>()
  const hasNoContacts = shallowRef(!isKorvelStatus)
  const phones = computed(() =>
    [
      { label: '固话', number: contacts.value?.landline },
      { label: '手机', number: contacts.value?.tel },
    ].filter(({ number }) => number),
  )

  async function initQDcontacts(): Promise<void> {
    const answer = await ask(AccountCenter.getQDcontacts({ province: user().merchant_info?.province }))
    if (answer.outcome === 'done') contacts.value = answer.reply.result
    hasNoContacts.value = !contacts.value
  }

  onEnter(async () => {
    if (!isKorvelStatus) return
    void initQDcontacts()
    const registered = await getNsrsbh()
    if (!isTyped) nsrsbh.value = registered
  })

  const submit = once(async () => {
    const id = nsrsbh.value.trim()
    if (!passes([id, '请填写纳税人识别号'])) return
    if (!(await withLoading('提交中...', () => registerForInvoicing(id, !!isModify)))) return
    void updateInvoiceStatus()
    if (isOpen()) void back()
    void showAlert('发票业务进件(修改)成功!')
  }, 'ticketApply')

  const canApply = isKorvelStatus || !!nsrsbh.value
  return { isKorvelStatus, canApply, nsrsbh, contacts, hasNoContacts, phones, submit }
}
