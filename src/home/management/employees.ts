import type { AskResult, AskOptions } from '@/services/ask'
import { isZero } from '@/services/backend/reply'
import type { Code } from '@/session/user'

/** An employee as the list shows one. */
export interface Employee {
  staffid: Code
  account: string
  staffname: string
  /** Our own platform names the store, the partner's only gives its id. */
  storename?: string
  storeid?: string
  /** Own platform: 1 enabled, anything else disabled. */
  isenable?: Code
  /** The partner's platform: "男" or "女". */
  sex?: string
  email?: string
}

export const ROLES = [
  { text: 'POS开票员', roleid: '30', number: 1 },
  { text: 'POS收款员', roleid: '23', number: 2 },
  { text: 'POS接单员', roleid: '29', number: 3 },
]
export type RoleOption = (typeof ROLES)[number]

export const emptyForm = () => ({
  id: undefined as Code | undefined,
  storeid: '' as Code,
  account: '',
  password: '',
  staffname: '',
  sex: '1',
  email: '',
  phone: '',
  /** The numbers of the ticked roles. */
  roles: [] as number[],
})
export type EmployeeForm = ReturnType<typeof emptyForm>

/** In the order of the table, not of the ticks. */
export const tickedRoles = ({ roles }: EmployeeForm) => ROLES.filter(({ number }) => roles.includes(number))
export const roleNumbers = (isHeld: (role: RoleOption) => boolean) => ROLES.filter(isHeld).map(({ number }) => number)

/** What the list's sheet offers beside "修改". */
export interface StaffAction {
  name: string
  title: string
  question: string
  danger?: true
  send: () => Promise<AskResult<unknown>>
}

/** The employees of one merchant platform. Each request shows its own failure. */
export interface StaffPlatform {
  list: (wanted: () => boolean) => Promise<AskResult<Employee[]>>
  read: (staffid: Code) => Promise<AskResult<Partial<EmployeeForm>>>
  /** Adds an employee unless `staffid` is given. */
  save: (form: EmployeeForm, staffid?: Code) => Promise<AskResult<unknown>>
  actionOn: (employee: Employee) => StaffAction
}

const FAILED = '网络异常，请稍后再试'

/** The `ask` options of most of these requests. */
export const ALERTING = {
  alert: true,
  done: isZero,
  words: { refused: FAILED, lost: FAILED },
} satisfies AskOptions
