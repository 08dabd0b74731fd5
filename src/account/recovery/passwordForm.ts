import { reactive } from 'vue'

const EMPTY = { oldPassword: '', NewPassword: '', AgainPassword: '' }

export type PasswordForm = typeof EMPTY
export const passwordForm = () => reactive({ ...EMPTY })
export const emptyPasswords = (form: PasswordForm) => void Object.assign(form, EMPTY)
