import type { Rule } from '@/ui/forms/formRules'
import { checkPsw } from '@/ui/forms/patterns'

/** The rules for a new password. Each form checks them in its own order. */
export const passwordRules = (
  password: string,
  again: string,
): Record<'strong' | 'given' | 'repeated' | 'equal', Rule> => ({
  strong: [checkPsw(password), '密码为6~30位字符，并同时包含字母与数字'],
  given: [password, '新密码不能为空'],
  repeated: [again, '确认密码不能为空'],
  equal: [password === again, '两次输入密码不一致，请重新输入'],
})

export const PASSWORD_CHANGED = '密码修改成功，请使用新密码登录'
