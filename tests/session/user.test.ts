/*
 * Checks what the account functions derive from the record stored under USER_MODEL_BD. Most cases
 * write a raw record and ask at once, without starting the app. Rights take an extra step:
 * `fetchEmployeeJurisdiction` turns the roles of the record into the text `jurStr`, and the checks
 * for employees depend on that text.
 */
import { expect, test } from 'vitest'
import { fetchEmployeeJurisdiction, fixLocalstorageAfterNewVersion } from '@/account/rights'
import * as account from '@/session/user'
import { signedInAs } from '../world'

const store = (record: unknown) => localStorage.setItem('USER_MODEL_BD', JSON.stringify(record))

/** The questions that the account answers with yes. */
const holds = () =>
  Object.entries(account)
    .filter(
      ([name, ask]) =>
        /^(is[A-Z]|show|new)/.test(name) && (ask as (owner: unknown) => unknown)(account.getMerchantId()) === true,
    )
    .map(([name]) => name)
    .toSorted()

// Codes and flags come as numbers or as strings and must mean the same, as `departID: '101'` and
// `101` do. A missing or null code still makes a merchant.
test.each<[string, object, string[]]>([
  ['nobody', {}, []],
  ['a record without a code', { isKV: '1' }, ['isMerchant', 'isOwnPlatform', 'isSignedIn']],
  ['a code that is null', { departID: null }, ['isMerchant', 'isSignedIn']],
  ['an employee', { departID: '101', isKV: 0 }, ['isEmployee', 'isHX', 'isPartnerPlatform', 'isSignedIn']],
  ['platform 1', { departID: 101, platform: 1 }, ['isEmployee', 'isSignedIn', 'isXujiPlat', 'newInvoicePlat']],
  ['platform 4', { departID: 101, platform: '4' }, ['isEmployee', 'isNingboPlat', 'isSignedIn']],
  ['platform 10', { departID: 101, platform: '10' }, ['isEmployee', 'isHX', 'isSignedIn', 'isXujiHangxinPlat']],
  ['platform 11', { departID: 101, platform: 11 }, ['isEmployee', 'isSignedIn', 'isVaziPlat', 'newInvoicePlat']],
  [
    'the store manager',
    { departID: 101, isKV: 1, id: 5, store_info: { isManager: 1, manager: '5' } },
    ['isEmployee', 'isOwnPlatform', 'isSignedIn', 'isStoreManager'],
  ],
  [
    "another store's manager",
    { departID: 101, isKV: 1, id: 5, store_info: { isManager: 1, manager: 6 } },
    ['isEmployee', 'isOwnPlatform', 'isSignedIn'],
  ],
])('%s', (_, record, yes) => {
  // Each login of the partner's writes it; for the others it is what the last account left.
  localStorage.platform = '"10"'
  store(record)
  // `holds` calls the exports whose names match its pattern with the current merchant id and keeps
  // those that return exactly true. A new export with such a name therefore joins these lists by
  // itself.
  expect(holds()).toEqual(yes)
  expect(account.userRole('100')).toBe(yes.includes('isMerchant'))
  expect(account.userRole('101')).toBe(false)
})

test("store and operator lie where the account's platform has them", () => {
  const ids = () => [
    account.getUnionStoreId(),
    account.getQdStoreId(),
    account.getOperatorId(),
    account.getOperatorName(),
  ]
  // With nobody signed in the Qd store is an empty string, while the other three are undefined.
  expect(ids()).toEqual([undefined, '', undefined, undefined])
  signedInAs('13800000002')
  expect(ids()).toEqual([301, '', 9002, '李小雨'])
  signedInAs('13800000004')
  expect(ids()).toEqual([40301, 40301, 70302, '吴帆'])
})

// A merchant has rights 1 to 3 with no text stored. For employees each appcode is followed by a
// space, so two roles give 'system_pay system_order '. The partner's `group` is a single object
// here, not an array.
test.each([
  ['a merchant', { departID: 100, isKV: '1' }, null, [1, 2, 3]],
  [
    'two rights',
    { departID: 101, isKV: '1', employee_roles: [{ appcode: 'system_pay' }, { appcode: 'system_order' }] },
    'system_pay system_order ',
    [2, 3],
  ],
  ['no roles', { departID: 101, isKV: '1' }, '', []],
  [
    'one right of the partner',
    { departID: '101', isKV: '0', xml: { list: { group: { appcode: 'system_invoice' } } } },
    'system_invoice ',
    [1],
  ],
])('the rights of %s', (_, record, text, rights) => {
  store(record)
  fetchEmployeeJurisdiction()
  expect(localStorage.getItem('jurStr')).toBe(text)
  expect(([1, 2, 3, 4] as account.Right[]).filter(account.checkEmployeeJurisdiction2)).toEqual(rights)
})

test('an employee whose rights were never stored has none', () => {
  // The role in the record alone grants nothing, because `fetchEmployeeJurisdiction` hasn't run.
  store({ departID: 101, isKV: '1', employee_roles: [{ appcode: 'system_pay' }] })
  expect(([1, 2, 3] as const).filter(account.checkEmployeeJurisdiction2)).toEqual([])
})

test('a merchant whom an older version stored gets the code that marks one', () => {
  // With an empty store no record may be created. After that, only a record without `departID`
  // gets 100; the employee's '101' stays as it is.
  fixLocalstorageAfterNewVersion()
  expect(localStorage.getItem('USER_MODEL_BD')).toBeNull()
  store({ merchantId: 7 })
  fixLocalstorageAfterNewVersion()
  expect(account.user()).toEqual({ merchantId: 7, departID: 100 })
  store({ departID: '101' })
  fixLocalstorageAfterNewVersion()
  expect(account.user()).toEqual({ departID: '101' })
})
