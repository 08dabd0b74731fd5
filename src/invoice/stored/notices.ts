import { askConfirm, NOTICE, showAlert } from '@/ui/popups'

const WORDING = { title: NOTICE, personal: true }

/** A question about the signed-in account's invoice. A sign-out cancels it. */
export const confirm = (text: string) => askConfirm(text, WORDING)

/** A notice about the signed-in account's invoice. Resolves when it is closed. */
export const notify = (text: string) => showAlert(text, WORDING)

export const SAVED = '开票预申请保存成功'
