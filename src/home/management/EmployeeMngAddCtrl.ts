/*
 * Holds the form that adds an employee or changes an existing one. With an id, entering the screen
 * reads the employee into the reactive form, and the state moves from loading to done or failed.
 * Without an id the state is done from the start. Saving requires that state and valid fields, and
 * leaves the screen only after the back end has accepted.
 */
import { computed, reactive, shallowRef } from 'vue'
import { storeOptions } from '@/merchant/stores'
import { isOwnPlatform, type Code } from '@/session/user'
import { passes, type Rule } from '@/ui/forms/formRules'
import { checkEmployeePsw, MOBILE_NUMBER } from '@/ui/forms/patterns'
import { back, onEnter } from '@/ui/navigation'
import { once } from '@/ui/waiting'
import { emptyForm, type EmployeeForm } from './employees'
import { fetchMissingStores, staffPlatform } from './staffPlatform'

/**
 * Each rule pairs a condition with the message for its failure. The mobile number is `phone` on
 * our own platform but the account itself on the partner's, where an email is required too.
 */
function rulesOf(form: EmployeeForm, isOwn: boolean, asksPassword: boolean): Rule[] {
  const { storeid, account, password, staffname, email, phone, roles } = form
  return [
    [storeid, '请选择门店'],
    [MOBILE_NUMBER.test(isOwn ? phone : account), '请填写正确手机号码'],
    [!asksPassword || checkEmployeePsw(password), '密码须是6-20位数字、字母和下划线'],
    [account && staffname && (isOwn || email) && roles.length, '请填写完整信息'],
  ]
}

/** Adds an employee, or changes the one with this id. */
export function EmployeeMngAddCtrl(staffid: Code | undefined) {
  const platform = staffPlatform()
  const isOwn = isOwnPlatform()
  const asksPassword = isOwn && !staffid
  const formData = reactive(emptyForm())
  const state = shallowRef(staffid ? 'loading' : 'done')

  async function load(): Promise<void> {
    fetchMissingStores()
    if (!staffid) return
    state.value = 'loading'
    const answer = await platform.read(staffid)
    // Fields that the answer lacks keep their values from `emptyForm`: the partner's answer brings
    // no `phone`, for instance.
    if (answer.outcome === 'done') Object.assign(formData, answer.reply)
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
  }
  onEnter(load)

  const saveEmployee = once(async () => {
    // After a failed load `formData.id` is still undefined, and our own platform's change request
    // takes its employee from that field.
    if (state.value !== 'done' || !passes(...rulesOf(formData, isOwn, asksPassword))) return
    if ((await platform.save(formData, staffid)).outcome === 'done') await back()
  })

  return {
    title: staffid ? '员工修改' : '新增员工',
    formData,
    state,
    isOwn,
    asksPassword,
    stores: computed(storeOptions),
    fetchMissingStores,
    load,
    saveEmployee,
  }
}
