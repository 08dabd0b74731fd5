/*
 * Tests the employee screens on two platforms that keep their staff behind different endpoints and
 * in different formats. The login picks the platform: the same helpers open the list, fill in the
 * form and save, and the tests then compare the fields sent and the rows shown. Saving has to lead
 * back to the list, so a form that stays open makes `save` fail.
 */
import { describe, expect, test } from 'vitest'
import {
  arrivesAt,
  backend,
  currentScreen,
  fillIn,
  lastTo,
  openScreen,
  pass,
  seen,
  settled,
  shownIn,
  tap,
  tapRow,
  told,
  typed,
  visible,
} from '../world'
import { sheet, startAs } from './helpers'

const OWN = '/api/merchant/get/Employee'
const ADD = '/api/merchant/add/Employee'
const PARTNER = '/api/merchant/qdStaffManage'
const STORES = '/api/bizApp/getThirdStore'
const FAILED = '温馨提示: 网络异常，请稍后再试'

const rows = () => shownIn('.employee')
const ticked = () => shownIn('[role=checkbox][aria-checked=true]')

/**
 * A click toggles the box, so calling this for a role that is already ticked takes it away. The
 * text must match exactly, and an unknown role throws.
 */
async function tick(...roles: string[]): Promise<void> {
  for (const role of roles) {
    visible('[role=checkbox]')
      .find((box) => seen(box) === role)!
      .click()
    await settled()
  }
}

async function chooseStore(name: string): Promise<void> {
  await tapRow('门店')
  await tap(name)
}

async function openList(login: string): Promise<void> {
  await startAs(login)
  await openScreen('EmployeeMng')
  await pass(400)
}

/**
 * With a name it opens that employee's row and chooses to change it; without one it starts a new
 * employee.
 */
async function openForm(employee?: string): Promise<void> {
  if (employee) await tapRow(employee)
  await tap(employee ? '修改' : '新增员工')
  await arrivesAt('EmployeeMngAdd')
  await pass(400)
}

async function save(): Promise<void> {
  await tap('保存')
  await arrivesAt('EmployeeMng')
  await pass(400)
}

// The entry needs both the merchant's own login and a suitable model: the employee lacks it on the
// MI 9, and the merchant on the K9.
test.each([
  ['13800000001', 'MI 9', true],
  ['13800000002', 'MI 9', false],
  ['13800000001', 'K9', false],
])('%s on a %s has "商户配置": %s', async (login, model, isThere) => {
  await startAs(login, { model })
  await openScreen('tab.management')
  expect(seen().includes('消息配置 商户配置')).toBe(isThere)
})

describe('on our own platform', () => {
  // Each step mends just the field that was complained about, so the next message shows which
  // check follows: store, phone number, password, completeness, login name. "abc12" fails because
  // it has five characters, one short of the minimum.
  test('the form is checked in order, and the new employee heads the list', async () => {
    await openList('13800000001')
    await openForm()
    expect(await told('保存')).toBe('温馨提示: 请选择门店')
    await chooseStore('晨光便利店（鼓楼店）')
    await fillIn({ 手机号: '12900000001' })
    expect(await told('保存')).toBe('温馨提示: 请填写正确手机号码')
    await fillIn({ 手机号: '19900000001', 密码: 'abc12' })
    expect(await told('保存')).toBe('温馨提示: 密码须是6-20位数字、字母和下划线')
    await fillIn({ 密码: 'abc_12', 登录名: '13800000002', 姓名: '周新' })
    expect(await told('保存')).toBe('温馨提示: 请填写完整信息')
    await tick('POS接单员', 'POS开票员')
    expect(await told('保存')).toBe('温馨提示: 该登录名已存在')
    // The form passes all its checks here, so the message is the back end's own `des`.
    backend.answer(ADD, { code: 1, des: '系统繁忙' })
    expect(await told('保存')).toBe('温馨提示: 系统繁忙')

    backend.restore()
    await fillIn({ 登录名: 'zhouxin' })
    await save()
    // The roles were ticked as 3 and then 1 but are sent as 1, 3, so the order of ticking doesn't
    // matter.
    expect(lastTo(ADD)).toMatchObject({ operatorRoles: ['1', '3'], storeSel: '302', password: 'abc_12', symbol: '1' })
    expect(rows()[0]).toBe('周新 zhouxin 晨光便利店（鼓楼店） 启用')
  })

  test('a form whose employee could not be read does not save; once read it does, without a password', async () => {
    await openList('13800000001')
    // The answer succeeds but names no employee. The form must treat that as a failure, or saving
    // would overwrite the employee with empty fields.
    backend.answer(OWN, { code: 0, data: [] })
    await openForm('李小雨')
    expect(await told()).toBe(FAILED)
    // An empty text means that no dialog came up: the tap on save does nothing and the form stays
    // open.
    expect(await told('保存')).toBe('')
    expect((await currentScreen()).name).toBe('EmployeeMngAdd')

    backend.restore()
    await tap('加载失败，点击重试')
    expect(ticked()).toEqual(['POS开票员', 'POS收款员'])
    await fillIn({ 姓名: '李大雨' })
    await save()
    expect(lastTo('/api/merchant/update/Employee')).toMatchObject({ employeeId: '9002', operatorRoles: ['1', '2'] })
    expect(seen()).toContain('李大雨')
  })

  test('disabling sends the listed value; a failed reload keeps the list', async () => {
    await openList('13800000001')
    await tapRow('李小雨')
    expect(await told('停用')).toBe('禁用员工: 禁用员工会影响关联的应用、角色、权限，是否确认禁用')
    // `isenable` carries the state the employee has now, not the one wanted: 1 is sent to disable
    // an enabled one.
    expect(lastTo('/api/merchant/switch/Employee')).toMatchObject({ id: '9002', isenable: '1' })
    await tapRow('李小雨')
    expect(await sheet()).toEqual(['修改', '启用'])
    // Just the list fails from here on. The switch itself goes through, and the failed reload must
    // not empty the three rows.
    backend.fail(OWN)
    expect(await told('启用')).toBe('启用员工: 是否确认启用')
    expect(await told()).toBe(FAILED)
    expect(rows()).toHaveLength(3)
  })
})

describe("on the partner's platform", () => {
  test('one employee is a list of one, and needs an e-mail address to be saved', async () => {
    await openList('13800000003')
    expect(rows()).toEqual(['吴帆 13800000004 邮箱：-- 海风茶馆（老外滩店） 男'])
    await openForm('吴帆')
    expect([typed('邮箱'), ...ticked()]).toEqual(['', 'POS开票员', 'POS接单员'])
    expect(await told('保存')).toBe('温馨提示: 请填写完整信息')
    await fillIn({ 邮箱: 'wu@example.com' })
    // The box was ticked, so this removes the role and leaves one, which is sent as "29," with its
    // trailing comma.
    await tick('POS开票员')
    await save()
    // The partner's endpoint serves several purposes, and `type` tells them apart: 1 adds and 2
    // changes.
    const change = backend.sentTo(PARTNER).find(({ fields }) => fields.type === '2')!
    expect(change.fields).toMatchObject({ merchantid: '800301', staffid: '70302', storeid: '40301', roleids: '29,' })
    await openForm('吴帆')
    expect(ticked()).toEqual(['POS接单员'])
  })

  test('missing stores are asked for again; an employee is added and deleted', async () => {
    // Without the stores the row still appears, but lacks the store's name. Opening the form asks
    // for them again, which is why the choice below works.
    backend.fail(STORES)
    await openList('13800000003')
    expect(rows()).toEqual(['吴帆 13800000004 邮箱：-- 男'])
    backend.restore()
    await openForm()
    await chooseStore('海风茶馆（月湖店）')
    await fillIn({ 登录名: '16600000001', 姓名: '郑月', 邮箱: 'z@example.com' })
    await tick('POS接单员', 'POS收款员', 'POS开票员')
    await save()
    const added = backend.sentTo(PARTNER).find(({ fields }) => fields.type === '1')!
    // A new employee has no id yet, so `staffid` is sent empty. 29 comes last although its role
    // was ticked first.
    expect(added.fields).toMatchObject({ staffid: '', sex: '1', roleids: '30,23,29,' })

    await tapRow('吴帆')
    expect(await told('删除')).toContain('删除员工: ')
    expect(rows()).toEqual(['郑月 16600000001 邮箱：z@example.com 海风茶馆（月湖店） 男'])

    const { storesList } = await import('@/merchant/stores')
    ;(await import('@/account/logout')).logoutUser()
    // The stores belong to the account, so they must not outlive its logout.
    expect(storesList.value).toEqual([])
  })
})
