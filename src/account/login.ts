import { reactive, shallowRef } from 'vue'

/** What is typed into the login dialog, and what a login adds to it. */
export interface LoginForm {
  email?: string
  password?: string
  deviceNo?: string
  loadingHide?: 0
}

export const loginUserModel = reactive<LoginForm>({})

/** While a login is under way, buttons that need an account are off. */
export const isDisableLoginBtn = shallowRef(false)

/** The form of a partner login that was refused for its device. */
export const QdLoginUser = shallowRef<LoginForm>({})

export async function signIn(_form: LoginForm): Promise<void> {}
