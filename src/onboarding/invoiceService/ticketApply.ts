/*
 * Runs the form in which a merchant applies for invoicing or modifies an earlier application. On
 * our own platform, entering the screen loads the contacts and the registered taxpayer id side by
 * side; for other merchants the id comes from the user data at once and nothing is loaded.
 * Submitting passes the trimmed id to registerForInvoicing, then renews the services and leaves
 * the screen.
 */
import { computed, shallowRef, watch } from 'vue'
import { renewServices } from '@/account/login/renewServices'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { QDcontacts } from '@/services/replies/onboarding'
import { isOwnPlatform, user } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import type { LoadState } from '@/ui/loadState'
import { back, onEnter, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { getNsrsbh, partnerNsrsbh } from './applicant'
import { registerForInvoicing } from './submission'

export function ticketApply({ isModify }: { isModify?: boolean }) {
  const isOpen = whileOpen()
  const isKorvelStatus = isOwnPlatform()
  const nsrsbh = shallowRef(isKorvelStatus ? '' : partnerNsrsbh())
  let isTyped = false
  // The synchronous flush sets the flag in the same moment as the edit, so a response arriving
  // just after can't overwrite it. The fill in loadNsrsbh triggers it too, so later loads leave
  // the field alone.
  watch(nsrsbh, () => (isTyped = true), { flush: 'sync' })

  const contacts = shallowRef<QDcontacts>()
  const hasNoContacts = shallowRef(!isKorvelStatus)
  const phones = computed(() =>
    [
      { label: '固话', number: contacts.value?.landline },
      { label: '手机', number: contacts.value?.tel },
    ].filter(({ number }) => number),
  )

  const state = shallowRef<LoadState>('idle')

  // Both resolve with false when the response is lost.
  async function initQDcontacts(): Promise<boolean> {
    const answer = await ask(AccountCenter.getQDcontacts({ province: user().merchant_info?.province }))
    if (answer.outcome === 'done') contacts.value = answer.reply.result
    // Contacts from an earlier load survive a failed request, so this turns true only if none were
    // ever received or the latest reply had none.
    hasNoContacts.value = !contacts.value
    return answer.outcome !== 'lost'
  }
  async function loadNsrsbh(): Promise<boolean> {
    const registered = await getNsrsbh()
    if (registered && !isTyped) nsrsbh.value = registered
    // An empty string means that no id is registered and counts as arrived; only undefined marks a
    // lost response.
    return registered !== undefined
  }

  async function load(): Promise<void> {
    if (!isKorvelStatus) return
    state.value = 'loading'
    const haveArrived = await Promise.all([initQDcontacts(), loadNsrsbh()])
    state.value = haveArrived.every(Boolean) ? 'done' : 'failed'
  }
  onEnter(load)

  const submit = once(async () => {
    const id = nsrsbh.value.trim()
    if (!passes([id, '请填写纳税人识别号'])) return
    // The failing step has already shown its own message, so nothing is added here and the form
    // stays open for another try.
    if (!(await withLoading('提交中...', () => registerForInvoicing(id, !!isModify)))) return
    void renewServices()
    if (isOpen()) void back()
    void showAlert('发票业务进件(修改)成功!')
  }, 'ticketApply')

  // Evaluated once at setup: our own merchants can type an id later, while others need one in
  // their user data from the start.
  const canApply = isKorvelStatus || !!nsrsbh.value
  return { isKorvelStatus, canApply, nsrsbh, state, load, contacts, hasNoContacts, phones, submit }
}
