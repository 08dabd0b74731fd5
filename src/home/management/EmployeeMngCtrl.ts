/*
 * Runs the employee list and the sheet of actions for one employee. The platform object supplies
 * the rows and the one action beside editing, so this code doesn't need to know whether that
 * action switches or deletes. The list is refreshed on entry and again after an action has
 * succeeded.
 */
import { storeNameOf } from '@/merchant/stores'
import { thisSession } from '@/session/session'
import { isOwnPlatform } from '@/session/user'
import { wholeList } from '@/ui/lists/pagedList'
import { go, onEnter } from '@/ui/navigation'
import { askConfirm, chooseAction } from '@/ui/popups'
import { once } from '@/ui/waiting'
import type { Employee } from './employees'
import { isEnabled } from './ownStaff'
import { fetchMissingStores, staffPlatform } from './staffPlatform'

/**
 * Missing parts leave no blank line in the note. The partner's rows carry "--" for a missing
 * email, so their email line stays.
 */
function rowOf(employee: Employee) {
  const { staffname: title, account, storename, storeid, sex, email } = employee
  const note = [account, email && `邮箱：${email}`, storename ?? storeNameOf(storeid)].filter(Boolean).join('\n')
  if (!isOwnPlatform()) return { title, note, status: sex }
  return isEnabled(employee)
    ? { title, note, status: '启用', tone: 'good' as const }
    : { title, note, status: '停用', dimmed: true }
}

export function EmployeeMngCtrl() {
  const platform = staffPlatform()
  const employees = wholeList(platform.list)
  onEnter(() => {
    fetchMissingStores()
    void employees.refresh()
  })

  const employeeMngOperation = once(async (employee: Employee) => {
    // Taken before the sheet opens, so that a choice made after the session has changed is
    // dropped.
    const same = thisSession()
    const { name, danger, title, question, send } = platform.actionOn(employee)
    const chosen = await chooseAction(['修改', danger ? { name, danger } : name])
    if (chosen === undefined || !same()) return
    // Index 0 is "修改" and index 1 the platform's own action. As 0 is a real choice, a closed sheet
    // has to be told by undefined, not by a falsy value.
    if (chosen === 0) return void go('EmployeeMngAdd', { staffid: employee.staffid })
    if (!(await askConfirm(question, { title, personal: true }))) return
    // Until the list is current, a second tap would send the state that the employee had before.
    if ((await send()).outcome === 'done') await employees.refresh()
  })

  return { employees, rowOf, employeeMngOperation, employeeAdd: () => go('EmployeeMngAdd') }
}
