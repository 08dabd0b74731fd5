import { askConfirm, NOTICE, showAlert } from '@/ui/popups'

const WORDING = { title: NOTICE, personal: true }

/** A question about the signed-in account's invoice. A sign-out cancels it. */
export const askInvoiceConfirm = (text: string) => askConfirm(text, WORDING)

/** A notice about the signed-in account's invoice. Resolves when it is closed. */
export const showInvoiceNotice = (text: string) => showAlert(text, WORDING)

export const PRE_APPLICATION_SAVED = '开票预申请保存成功'
