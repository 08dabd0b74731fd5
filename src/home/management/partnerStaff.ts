/*
 * Implements the staff operations for the partner's platform, where one AccountCenter request
 * serves them all and a type code tells adding, changing, deleting and reading apart. Replies hold
 * the employees in `result.group`, from which list rows and form values are mapped. Both mappings
 * start from the same four texts and then treat sex and email in their own way.
 */
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { PartnerEmployee } from '@/services/replies/staff'
import { is, unionMerchantId } from '@/session/user'
import { textOf } from '@/ui/text'
import { ALERTING, roleNumbers, tickedRoles, type Employee, type StaffPlatform } from './employees'

const TYPES = { add: '1', change: '2', delete: '3', read: '4' }

/**
 * The caller's fields are spread last, so one named `type` or `merchantid` would replace the value
 * set here.
 */
const manage = (type: keyof typeof TYPES, fields: object) =>
  AccountCenter.qdEmployeeManage({ type: TYPES[type], merchantid: unionMerchantId(), ...fields })

const textsOf = ({ account, staffname, storeid, email }: PartnerEmployee) => ({
  account: textOf(account),
  staffname: textOf(staffname),
  storeid: textOf(storeid),
  email: textOf(email),
})

/**
 * The later `email` overrides the one from `textsOf`, so "--" appears in the list but never gets
 * into the form. A sex other than 1, even a missing one, is listed as "女".
 */
const toEmployee = (listed: PartnerEmployee): Employee => ({
  ...textsOf(listed),
  staffid: listed.staffid,
  sex: is(listed.sex, '1') ? '男' : '女',
  email: textOf(listed.email) || '--',
})

/**
 * Role codes lie two levels deep: each entry of the outer group has a list with a group of its
 * own. One match anywhere is enough.
 */
const holds = (listed: PartnerEmployee, code: string) =>
  asList(listed.list?.group).some(({ list }) => asList(list?.group).some(({ roleid }) => is(roleid, code)))

const toForm = (listed: PartnerEmployee) => ({
  ...textsOf(listed),
  sex: textOf(listed.sex),
  roles: roleNumbers(({ roleid }) => holds(listed, roleid)),
})

export const partnerStaff: StaffPlatform = {
  list: (wanted) =>
    ask(manage('read', { staffid: '' }), {
      ...ALERTING,
      wanted,
      read: ({ result }) => asList(result?.group).map(toEmployee).reverse(),
    }),

  read: (staffid) =>
    ask(manage('read', { staffid }), { ...ALERTING, read: ({ result }) => toForm(required(asList(result?.group)[0])) }),

  save(form, staffid = '') {
    const { storeid, account, staffname, sex, email } = form
    // Every code is followed by a comma, the last one too: ticked numbers 3 and 1 give "30,29,",
    // in the order of the table.
    const roleids = tickedRoles(form)
      .map(({ roleid }) => `${roleid},`)
      .join('')
    const fields = { storeid, account, staffname, sex, email, staffid, roleids }
    return ask(manage(staffid ? 'change' : 'add', fields), { ...ALERTING, loading: true })
  },

  actionOn: ({ staffid }) => ({
    name: '删除',
    title: '删除员工',
    question: '删除员工会影响关联的应用、角色、权限，确认要删除?',
    danger: true,
    send: () => ask(manage('delete', { staffid }), { ...ALERTING, loading: true }),
  }),
}
