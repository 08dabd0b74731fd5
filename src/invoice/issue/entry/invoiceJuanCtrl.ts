/*
 * Ties the entry screen to one visit: the visit's name and parameters give the mode, and the form
 * is resumed or newly held for the stored device. The result is a draft, which is started at every
 * entering. Without a device there is no draft, and both entering and `next` lead to the device
 * prompt.
 */
import { inject, onUnmounted } from 'vue'
import { askToLeaveWithoutDevice } from '@/invoice/device/prompts'
import { dropForm, formData1, holdForm, resumeForm } from '@/invoice/form/invoiceForm'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { pendingPrint } from '@/state/pendingPrint'
import { back, onEnter, screens, viewKey } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { useDraft } from './draft'
import { initParams, prefill } from './fills'
import { modeOf, noticeOf, titleOf, type EntryParams } from './mode'

/** The entry screen, under both of its states. It is built anew at every showing; the form outlives it. */
export function invoiceJuanCtrl() {
  const { visit } = inject(viewKey)!
  const params: EntryParams = visit.params
  const mode = modeOf(visit.name, params)

  let isMounted = true
  onUnmounted(() => (isMounted = false))

  function openForm() {
    const kept = resumeForm(visit)
    const { device } = storedDevice()
    if (!device) return undefined
    // A kept form counts only while its `jsbh` is the stored device; after a change of device a
    // new one is held instead.
    const form = kept?.jsbh === device ? kept : holdForm(visit, initParams(mode, params))
    // `prefill` runs for a new form alone, so it can't overwrite what was entered in a kept one.
    const origin = form === kept ? 'kept' : prefill(form, mode, params) ? 'prefilled' : 'empty'
    const isHeld = () => formData1.value === form
    const isShown = () => isHeld() && isMounted && screens.current === visit
    return useDraft({ form, mode, params, isHeld, isShown }, origin)
  }
  const draft = openForm()

  function historyBack(): void {
    dropForm()
    void back()
  }

  async function askForDevice(): Promise<void> {
    if (await askToLeaveWithoutDevice()) historyBack()
  }

  // The device is read again at each call, since it may have gone after the draft was made.
  const next = once(() => (draft?.entry.isHeld() && storedDevice().device ? draft.next() : askForDevice()))

  onEnter(() => {
    pendingPrint.printCodeInvoiceAgain = false
    if (draft) draft.start()
    else void next()
  })

  return { title: titleOf(mode), notice: noticeOf(mode), draft, historyBack, next }
}
