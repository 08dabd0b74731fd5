/*
 * Describes employees in two reply shapes: role ids lie flat in `employee_roles`, or nested two
 * lists deep.
 */
import type { Code, Role } from '@/session/user'

/** An employee's current status. */
export interface StaffInfo {
  store_info?: { storeStatus: Code; storeId?: Code }
  isenable: Code
  employee_roles?: Role[]
}

export interface OwnEmployee {
  id: Code
  username: string
  name: string
  phone?: Code
  isenable: Code
  store_info?: { storeId: Code; storeName: string } | null
  employee_roles?: { id: Code }[]
}

/**
 * `group` may be one bare entry instead of an array, or absent, so normalise it before iterating.
 */
type Listed<T> = { list?: { group?: T | T[] } }

/**
 * A role id is reached through `list.group`, then that entry's own `list.group`.
 */
export interface PartnerEmployee extends Listed<Listed<{ roleid: Code }>> {
  staffid: Code
  account: unknown
  staffname: unknown
  storeid: unknown
  sex: Code
  email: unknown
}
