import { computed, reactive, shallowRef } from 'vue'

/** What is typed into the login dialog, and what a login adds to it. */
export interface LoginForm {
  email?: string
  password?: string
  deviceNo?: string
  loadingHide?: 0
}

export const loginUserModel = reactive<LoginForm>({})
export const isAlive = computed(() => !!loginUserModel.email && !!loginUserModel.password)

/** Begins the form anew, with an account if one is known. */
export const newLoginForm = (email = '') => void Object.assign(loginUserModel, { email, password: '' })

/** While a login is under way, buttons that need an account are off. */
export const isDisableLoginBtn = shallowRef(false)

/** The form of a partner login that was refused for its device. */
export const QdLoginUser = shallowRef<LoginForm>({})
