import { showFailure, type AskResult } from '@/services/ask'
import { askConfirm, NOTICE, showAlert } from '@/ui/popups'

const WORDING = { title: NOTICE, personal: true }

/** A question about the signed-in account's invoice. A sign-out cancels it. */
export const askInvoiceConfirm = (text: string) => askConfirm(text, WORDING)

/** A notice about the signed-in account's invoice. Resolves when it is closed. */
export const showInvoiceNotice = (text: string) => showAlert(text, WORDING)

/** For a check before an invoice is sent: any reply lets it go on, and a lost request shows an alert. */
export function wasAnswered(...answers: AskResult<unknown>[]): boolean {
  const lost = answers.find(({ outcome }) => outcome === 'lost')
  if (lost?.outcome === 'lost') void showFailure(lost, NOTICE)
  return answers.every(({ outcome }) => outcome === 'done' || outcome === 'refused')
}

export const PRE_APPLICATION_SAVED = '开票预申请保存成功'
