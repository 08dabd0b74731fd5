/*
 * Keeps the form with which a store is bound to a Dada account, changed or unbound. `load` fills
 * the form and sets `status` to 'shown' or 'unbound', and `edit` turns it to 'editing'. `submit`
 * chooses its request by that status. When the answer to a change is lost, `load` runs again to
 * find out what the back end holds.
 */
import { reactive, shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { DadaAccount } from '@/services/replies/onboarding'
import { isMerchant, unionMerchantId, type Code } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import type { LoadState } from '@/ui/loadState'
import { go, whileOpen } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { leaveUnless } from '../shared/leaveUnless'
import { RESULT_UNKNOWN } from '../shared/serviceStatus'

const WAITS = { loading: true, alert: true, words: { noReason: '操作失败，请稍候重试', lost: RESULT_UNKNOWN } }

const formOf = (account?: DadaAccount) => ({
  dada_id: textOf(account?.dadaId),
  dada_shop_id: textOf(account?.dadaShopId),
  dada_full_name: textOf(account?.dadaFullName),
})

export function orderDada(storeId: Code | undefined) {
  const isOpen = whileOpen()
  const form = reactive(formOf())
  const status = shallowRef<'unbound' | 'shown' | 'editing'>('unbound')
  const state = shallowRef<LoadState>('loading')

  function show(account?: DadaAccount): void {
    Object.assign(form, formOf(account))
    status.value = account ? 'shown' : 'unbound'
  }

  async function load(): Promise<void> {
    state.value = 'loading'
    const answer = await ask(AccountCenter.getDadaConfig({ unionStoreId: storeId, unionMerchantId: unionMerchantId() }))
    if (answer.outcome === 'dropped') return
    const account = answer.outcome === 'done' && asList<DadaAccount>(answer.reply.dadaconfig)[0]
    if (account) show(account)
    // What was typed before a lost answer stays.
    else status.value = 'unbound'
    state.value = answer.outcome === 'lost' ? 'failed' : 'done'
  }
  leaveUnless(() => storeId && isMerchant(), load)

  const edit = () => void (status.value = 'editing')

  async function submit(): Promise<void> {
    // One empty field is enough to stop here, before a request is sent.
    if (!passes([Object.values(form).every(Boolean), '请填写完整信息'])) return
    // Only 'unbound' binds anew; any other status means that an account is there to be modified.
    const save = status.value === 'unbound' ? AccountCenter.dadaBind : AccountCenter.dadaModify
    const answer = await ask(save({ ...form, quendalStoreId: storeId }), WAITS)
    if (answer.outcome === 'done' && isOpen()) await go('order-success')
    if (answer.outcome === 'lost') await load()
  }

  async function unbind(): Promise<void> {
    const answer = await ask(AccountCenter.dadaCancel({ quendalStoreId: storeId }), WAITS)
    if (answer.outcome === 'dropped' || answer.outcome === 'refused') return
    // Empties the three fields and sets 'unbound', after a lost answer too. `load` then fills them
    // again if the back end still has the account.
    show()
    if (answer.outcome === 'lost') await load()
    else void showAlert('解绑成功')
  }

  // Both changes go through this one wrapper, so that saving and unbinding share a guard; with one
  // `once` each they could overlap.
  const oneAtATime = once((act: () => Promise<void>) => act())
  return { form, status, state, load, edit, submit: () => oneAtATime(submit), unbind: () => oneAtATime(unbind) }
}
