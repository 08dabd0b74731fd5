/*
 * Lists, adds, changes, disables and removes employees for two platforms. Employees are the
 * accounts whose departID is 101, filtered anew for each request from the shop's shared array. The
 * own platform's data sit flat in the record and the partner's in its XML body, so each has its
 * own functions for changing and listing, while `add`, `isTaken` and the id counter serve both. A
 * login is checked before `add` runs, so a refused one leaves no half-made account.
 */
import type { Fields } from './fields.ts'
import { merchantAccount } from './merchantData.ts'
import type { Account } from './shop.ts'
import { storesOf } from './stores.ts'
import type { Subject } from './subject.ts'

/**
 * One right under three names: records hold the appcode, the own platform's requests send `id`,
 * and the partner's send `roleid`.
 */
const ROLES = [
  { appcode: 'system_invoice', id: 1, roleid: '30' },
  { appcode: 'system_pay', id: 2, roleid: '23' },
  { appcode: 'system_order', id: 3, roleid: '29' },
]
const NO_EMPLOYEE = { code: 1, result: '没有这个员工' }
const TAKEN = { code: 1, result: '该登录名已存在' }

/**
 * The result follows the order of ROLES, and appcodes that aren't in it drop out.
 */
const rolesOf = (held: Fields[]) => ROLES.filter(({ appcode }) => held.some((role) => role.appcode === appcode))
const rightsOf = (isGiven: (role: (typeof ROLES)[number]) => boolean) =>
  ROLES.filter(isGiven).map(({ appcode }) => ({ appcode }))

/** The partner's platform speaks XML: a list of one is a record, and an empty value an empty record. */
const grouped = (list: unknown[]) => (list.length ? { group: list.length === 1 ? list[0] : list } : {})

/** The merchants' employees are accounts: one who is added can sign in, one who is disabled is signed out. */
export const staff: Subject = ({ accounts }) => {
  // Raised before use, so the first employee added gets 95001, on either platform.
  let lastId = 95000
  const employees = () => accounts.filter(({ record }) => String(record.departID) === '101')
  // The comparison is strict against a string, so `merchantId` must arrive as text; a number would
  // match nobody.
  const employeesOf = (merchantId: unknown) =>
    employees().filter(({ record }) => String(record.qdMerchantId ?? record.merchantId) === merchantId)
  // Looks through all accounts, merchants included. `by` is the account being changed, which may
  // keep its own login.
  const isTaken = (login: string, by?: Account) => accounts.some((it) => it.phone === login && it !== by)
  const storeName = (merchantId: unknown, id: string) =>
    storesOf(accounts, merchantId).find(({ storeid }) => String(storeid) === id)?.storename

  // Expects `merchantId` to belong to an account, whose platform and record the employee takes
  // over. The clone must be deep: the partner's person lies nested in the XML body, and a shared
  // one would rename the merchant along with the employee. The phone stays empty until the caller
  // fills in the login.
  function add(merchantId: unknown, password: string, record: Fields): Account {
    const { platform, record: merchant } = merchantAccount(accounts, merchantId)!
    const account = { about: 'added employee', phone: '', password, platform, record: structuredClone(merchant) }
    Object.assign(account.record, { departID: 101, ...record })
    accounts.push(account)
    return account
  }

  const ownEmployee = (id: unknown) => employees().find(({ record }) => String(record.id) === id)

  // Overwrites all the editable fields at once, so a request must carry each of them.
  // account.phone is the login, while record.phone is the number to reach the person.
  function changeOwn(account: Account, { operatorAccount, operatorRoles, storeSel, phoneEmployee, name }: Fields) {
    const { merchantId, store_info } = account.record
    const storeId = Number(storeSel)
    account.phone = operatorAccount
    Object.assign(account.record, {
      name,
      phone: phoneEmployee,
      tel: phoneEmployee,
      storeId,
      store_info: { isManager: 0, storeStatus: 0, ...store_info, storeId, storeName: storeName(merchantId, storeSel) },
      employee_roles: rightsOf(({ id }) => operatorRoles.includes(String(id))),
    })
    return { code: 0 }
  }

  // Returns the nested record itself, so assigning to it changes the account.
  const personOf = ({ record }: Account) => record.xml.body.output

  // The login is kept in four places, which must stay equal. `roleids` needs a comma after each
  // id, the last one too: '30,29,' gives system_invoice and system_order.
  function changePartner(account: Account, { account: login, staffname, storeid, sex, email, roleids }: Fields) {
    account.phone = account.record.phone = account.record.username = login
    Object.assign(personOf(account), {
      username: login,
      name: staffname,
      storeid: Number(storeid),
      storemc: storeName(account.record.qdMerchantId, storeid),
      sex,
      email,
      list: { group: rightsOf(({ roleid }) => roleids.includes(`${roleid},`)) },
    })
    return { code: 0 }
  }

  // Turns numbers back into text and wraps each role in a list of its own. One role gives { group:
  // { list: { group: { roleid: '30' } } } }, two give an array in the outer group.
  function listedPartner(account: Account): Fields {
    const { userid, username, name, storeid, sex = '1', email, list } = personOf(account)
    const roles = rolesOf(list.group).map(({ roleid }) => ({ list: grouped([{ roleid }]) }))
    const person = { staffid: String(userid), account: username, staffname: name, storeid: String(storeid), sex }
    return { ...person, email: email || {}, list: grouped(roles) }
  }

  return {
    '/api/merchant/get/Employee': ({ merchantId, id }) => ({
      code: 0,
      data: employeesOf(merchantId)
        .filter(({ record }) => !id || String(record.id) === id)
        .map(({ phone: username, record: { id, name, phone, isenable, store_info, employee_roles } }) => ({
          id,
          username,
          name,
          phone,
          isenable,
          store_info,
          employee_roles: rolesOf(employee_roles).map(({ id, appcode }) => ({ id, appcode })),
        })),
    }),
    '/api/merchant/add/Employee': (fields) =>
      isTaken(fields.operatorAccount)
        ? TAKEN
        : changeOwn(add(fields.merchantId, fields.password, { id: ++lastId, isenable: 1 }), fields),
    '/api/merchant/update/Employee'(fields) {
      const account = ownEmployee(fields.employeeId)
      if (!account) return NO_EMPLOYEE
      return isTaken(fields.operatorAccount, account) ? TAKEN : changeOwn(account, fields)
    },
    '/api/merchant/switch/Employee'({ id, isenable }) {
      const account = ownEmployee(id)
      if (!account) return NO_EMPLOYEE
      // The value sent is inverted: '1' stores 0, anything else stores 1.
      account.record.isenable = isenable === '1' ? 0 : 1
      return { code: 0 }
    },

    '/api/vovudoru/get/employee': ({ merchantId }) => ({
      code: 0,
      result: employeesOf(merchantId)
        .map(personOf)
        .map(({ userid, name, storeid }) => ({ id: userid, name, storeId: storeid })),
    }),
    '/api/merchant/qdStaffManage'(fields) {
      const { type, merchantid, staffid } = fields
      const found = employeesOf(merchantid).filter((it) => !staffid || String(personOf(it).userid) === staffid)
      if (type === '4') return { code: 0, result: grouped(found.map(listedPartner)) }
      // Without a staffid no account is meant, even though `found` then holds all the merchant's
      // employees. Only type '1' may go on without an account, and then adds one.
      const account = staffid ? found[0] : undefined
      if (type !== '1' && !account) return NO_EMPLOYEE
      // Removed in place, because other groups of routes hold the same array.
      if (type === '3') accounts.splice(accounts.indexOf(account!), 1)
      else if (isTaken(fields.account, account)) return TAKEN
      else if (account) changePartner(account, fields)
      else {
        const added = add(merchantid, 'demo2026', {})
        // The clone still carries the merchant's own userid, so a new one must replace it.
        personOf(added).userid = ++lastId
        changePartner(added, fields)
      }
      return { code: 0 }
    },
  }
}
