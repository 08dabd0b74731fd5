/*
 * Fetches the code and number of the next blank invoice into the form, and keeps a small panel
 * state for loading and warnings. dqFpxxcx may run again on a return: it empties the old values
 * first, even where nothing is asked.
 */
import { reactive } from 'vue'
import { askTwin } from '@/invoiceGateway/askTwin'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isFailure } from '@/services/ask'
import { isHX, isNingboUser, isRiziUser, newInvoicePlat } from '@/session/user'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'
import type { Entry } from './entry'
import type { EntryMode } from './mode'

const isAsked = ({ fplxdm, isSelfService }: EntryMode) =>
  (!isNingboUser() || fplxdm === INVOICE_TYPE.electronic) &&
  !isSelfService &&
  !isRiziUser() &&
  !isHX() &&
  !newInvoicePlat()

/**
 * Shared by all visits to the screen, so a newer request makes the answer to an older one
 * unwanted, even across two forms.
 */
const newest = latest()

/** Code and number of the blank invoice that the device will use next. */
export function useBlankInvoice({ form, mode, isHeld }: Entry) {
  const panel = reactive({ isShown: isAsked(mode), isLoading: true, warning: '' })

  async function dqFpxxcx(): Promise<void> {
    // On a return the former number may belong to the invoice that was just issued.
    form.dqfpdm = form.dqfphm = ''
    if (!panel.isShown) return
    // Wanted as long as the form is held, not only while the screen is shown, so an answer that
    // comes during the confirmation still reaches the form.
    const isNewest = newest()
    const scene = mode.takesApplications ? mode.scene : 'invoicingNewCtrl'
    const answer = await askTwin(
      'DQFPXX',
      { jsbh: form.jsbh, fplxdm: form.fplxdm },
      { wanted: () => isNewest() && isHeld(), log: { title: '发票信息查询失败', scene, sentAs: 'DQFPCXXml' } },
    )
    panel.isLoading = false
    if (isFailure(answer)) panel.warning = `请注意：“${answer.text}”，您可能无法正常开具发票。`
    if (answer.outcome !== 'done') return
    form.dqfpdm = textOf(answer.reply.dqfpdm)
    form.dqfphm = textOf(answer.reply.dqfphm)
  }

  return { panel, dqFpxxcx }
}
