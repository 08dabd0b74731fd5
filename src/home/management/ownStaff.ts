/*
 * Implements the staff operations for our own platform with EventReport requests. Listing and
 * reading share one request, which an id narrows to a single employee. One mapping turns a reply
 * into list rows and another into form values, and saving turns the form back into request fields.
 * Employees here are switched on and off, not deleted.
 */
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import type { OwnEmployee } from '@/services/replies/staff'
import { is, unionMerchantId } from '@/session/user'
import { textOf } from '@/ui/text'
import { ALERTING, roleNumbers, tickedRoles, type Employee, type StaffPlatform } from './employees'

export const isEnabled = ({ isenable }: Employee) => is(isenable, '1')

const toEmployee = ({ id, username, name, isenable, store_info }: OwnEmployee): Employee => ({
  staffid: id,
  account: textOf(username),
  staffname: textOf(name),
  storename: store_info?.storeName,
  isenable,
})

/**
 * Roles are matched by the table's `number`, not its `roleid`: held ids 1 and 3 give [1, 3]. An id
 * outside the table is dropped, so it isn't sent back when the form is saved.
 */
const toForm = ({ id, username, name, phone, store_info, employee_roles }: OwnEmployee) => ({
  id,
  account: textOf(username),
  staffname: textOf(name),
  storeid: textOf(store_info?.storeId),
  phone: textOf(phone),
  roles: roleNumbers(({ number }) => asList(employee_roles).some((role) => is(role.id, String(number)))),
})

const DISABLE = {
  name: '停用',
  title: '禁用员工',
  question: '禁用员工会影响关联的应用、角色、权限，是否确认禁用',
  danger: true,
} as const
const ENABLE = { name: '启用', title: '启用员工', question: '是否确认启用' }

export const ownStaff: StaffPlatform = {
  list: (wanted) =>
    ask(EventReport.getEmployee({ merchantId: unionMerchantId() }), {
      ...ALERTING,
      wanted,
      // The reversal works on the new array from `map`, so the reply itself keeps its order.
      read: ({ data }) => asList(data).map(toEmployee).reverse(),
    }),

  read: (id) =>
    ask(EventReport.getEmployee({ merchantId: unionMerchantId(), id }), {
      ...ALERTING,
      read: ({ data }) => toForm(required(asList(data)[0])),
    }),

  save(form, staffid) {
    const fields = {
      operatorAccount: form.account,
      operatorRoles: tickedRoles(form).map(({ number }) => number),
      storeSel: form.storeid,
      phoneEmployee: form.phone,
      name: form.staffname,
      symbol: 1,
    }
    // `staffid` only decides between changing and adding. The id that is sent comes from the form,
    // where `read` has put it, so a change needs a loaded form. The password goes along only when
    // adding.
    const request = staffid
      ? EventReport.KVupdateEmployee({ employeeId: form.id, ...fields })
      : EventReport.KVaddEmployee({ merchantId: unionMerchantId(), password: form.password, ...fields })
    // The spread is shallow: these `words` replace those of `ALERTING` as a whole, including its
    // texts for refused and lost requests.
    return ask(request, { ...ALERTING, loading: true, words: { from: 'result' } })
  },

  // The back end gets the value as it is listed, and switches it.
  actionOn: (employee) => ({
    ...(isEnabled(employee) ? DISABLE : ENABLE),
    send: () =>
      ask(EventReport.KVswitchEmployee({ id: employee.staffid, isenable: employee.isenable }), {
        ...ALERTING,
        loading: true,
      }),
  }),
}
