/*
 * Drives the first step of a payment registration through the rendered screens, from the gateway
 * list into the form, and checks the request body sent to BASIC, the message told or the field
 * marked as faulty. The form fills from its own DETAIL load, so a test has to set, hold or fail
 * that answer before apply opens the form. Later steps of a test reuse the same session and the
 * same replaced answers until backend.restore gives the simulator its own data back. The end
 * covers identity card numbers, the order of options and the grant that comes before the list.
 */
import { describe, expect, test } from 'vitest'
import { IdentityCodeValid } from '@/onboarding/payment/baseInfo/baseRequest'
import { optionsOf } from '@/onboarding/payment/registration/schema'
import { formatDate } from '@/ui/dates'
import { arrivesAt, backend, choices, fillIn, openScreen, pick, seen, settled, tap, told, typed } from '../../world'
import {
  apply,
  APPROVED_MERCHANT,
  AREAS,
  BASIC,
  DETAIL,
  FIELDS,
  goBack,
  labels,
  merchantId,
  openList,
  page,
  pickAll,
  RETRY,
  saved,
  search,
  sent,
  tapField,
  type Gateway,
} from './road'

const TRANSLATION = '/api/commonData/shengPay/wxToSheng'
const today = formatDate(new Date())

/**
 * The list opens before saved replaces the DETAIL answer, because that answer carries no
 * bankStatus and the list would have no statuses to show. The form that apply opens then loads the
 * saved merchant. The replacement stays in force for later loads too, until a test restores or
 * replaces it.
 */
async function openSaved(gateway: Gateway, merchant = {}): Promise<void> {
  await openList()
  saved(merchant)
  await apply(gateway)
}

describe('the gateway list', () => {
  test('offers each gateway by its status, and nothing while the load is lost', async () => {
    await openList()
    expect(seen(page()).match(/待填写基本资料 进件/g)).toHaveLength(3)
    expect(sent(DETAIL)).toEqual({ unionMerchantId: merchantId(), gateWay: '1' })

    await apply(5)
    // Set between apply and goBack, because returning makes the list load DETAIL again, and that
    // load is the one to lose.
    backend.fail(DETAIL)
    await goBack()
    expect(seen(page())).toBe(`支付通道 ${RETRY}`)
    // The ids and statuses mix numbers and text on purpose of the check: gateway 5 has the number
    // 4, the others the text '5'. Gateway 1 is in the answer but gets no row, and 商联 is not in it
    // under a status name yet still offers 进件.
    const bankStatus = [1, 6, 5].map((id) => ({ bankGateWay: id, status: id === 5 ? 4 : '5', statusName: `状态${id}` }))
    backend.answer(DETAIL, { code: 0, bankStatus })
    await tap(RETRY)
    expect(seen(page())).toBe(
      '支付通道 富友 二维码 + 银联卡 状态6 查看 盛付通 二维码 + 银联卡 状态5 进件 商联（仅支持广东省） 银联卡 进件',
    )
    // The list asks with the gateway applied for last: '1' at the first load above, '5' after
    // apply(5).
    expect(sent(DETAIL).gateWay).toBe('5')
  })

  test('takes the place of a step without a registration, which ends with the session', async () => {
    await openList()
    await apply(6)
    ;(await import('@/session/session')).beginSession()
    const { go, screens } = await import('@/ui/navigation')
    void go('registerBank')
    await settled()
    await arrivesAt('gateWayList')
    // The list takes the place of registerBank instead of lying on top of it. Behind it is the
    // form that was open before, so going back does not run into the refused step again.
    await expect.poll(() => screens.behind?.name).toBe('merchantBaseInfo')
  })
})

describe('step 1', () => {
  test('starts from the profile, and sends all of it with the seven dates', async () => {
    await openList()
    await apply(8)
    // Read before anything is typed, as the expected request below is built from these values.
    const profile = JSON.parse(localStorage.USER_MODEL_BD).merchant_info
    expect([typed('商户全称'), typed('所在省'), typed('所在市')]).toEqual(['白露洗衣店', '浙江省', '宁波市'])
    await fillIn({ 商户简称: '白露', 经营地址: '柳汀街', 法人姓名: '白露' })
    await fillIn({ 法人身份证号: '330203900101002', 联系手机号: '19900000028' })
    await pickAll({ 所在区: '海曙区', 是否持证: '否' })
    // The licence number is asked for only with a certificate, so choosing 否 has to remove its
    // field.
    expect(labels()).not.toContain('营业执照号')
    // One long label or value puts all labels of its card above their fields.
    const cards = [...page().querySelectorAll('.van-cell-group')].map((card) =>
      [...card.querySelectorAll('.van-field__label')].map((label) => label.classList.contains('van-field__label--top')),
    )
    // The Set folds the labels of one card into their distinct positions. A single value per card
    // means its labels agree, and the last card, with nothing long in it, keeps its labels beside
    // the fields.
    expect(cards.map((isAbove) => [...new Set(isAbove)])).toEqual([[true], [true], [true], [false]])
    await tap('下一步')

    const dates =
      'licPublishDate licValidity businessStartDate legalPersonIDPublishDate legalPersonIDValidity rentStart rentExpire'
    // Later entries win: the profile comes first with null turned into '', then the dates, then
    // what the user entered. The address and phone were typed once, yet setupAddress and csNumber
    // carry them as well. toEqual also fails on an extra field, so a new request field has to be
    // added here.
    expect(sent(BASIC)).toEqual({
      ...Object.fromEntries(Object.entries(profile).map(([name, value]) => [name, String(value ?? '')])),
      ...Object.fromEntries(dates.split(' ').map((name) => [name, today])),
      sname: '白露',
      email: '',
      address: '柳汀街',
      setupAddress: '柳汀街',
      legalPerson: '白露',
      legalPersonID: '330203900101002',
      contactCellPhone: '19900000028',
      csNumber: '19900000028',
      issuerProvinceCode: '33',
      issuerCityCode: '3302',
      issuerAreaCode: '330203',
      hasCert: '0',
      deviceNum: '4',
      gateWay: '8',
      marketingId: '7',
      unionMerchantId: merchantId(),
    })
    await arrivesAt('registerBank')
    expect(localStorage.MERCHANT_TRANS_STATUS).toBe('98')
  })

  test('gateway 5 maps the saved merchant and adds its fixed values; a refusal leaves the form as it was', async () => {
    // Each override tests one rule: a saved hasCert of 0 is still sent as '1', a rentStart of null
    // becomes today, an endless validity is kept, and ext1 is not passed on. The base merchant
    // adds more, such as policyNo, saved as the text 'null' and sent as '101001'.
    await openSaved(5, { hasCert: 0, licValidity: '9999-12-31', rentStart: null, ext1: '备注' })
    expect(labels()).not.toContain('是否持证')
    expect(labels().slice(-5)).toEqual(['开业日期', '经营场所', '营业面积', '商户MCC', '费率政策'])
    backend.answer(BASIC, { code: 1, errmsg: '商户名称重复' })
    expect(await told('下一步')).toBe('温馨提示: 商户名称重复')
    expect(typed('商户MCC')).toBe('洗衣店')
    expect(sent(BASIC)).toMatchObject({
      name: '白露洗衣店',
      sname: '白露',
      contactCellPhone: '19900000028',
      licIssuingAuthority: '99',
      policyNo: '101001',
      licValidity: '9999-12-31',
      rentStart: today,
      merchantMCCID: '7210',
      hasCert: '1',
      setupAreaCode_sheng: '999',
      businessCategorySub: '无',
      subOrganisation: '无',
      subOrganisationNum: '0',
      businessMgnEmail: 'zhejiang@example.com',
    })
    // These are names under which the merchant was loaded. The request uses others, for example
    // name for mchntFullName and contactCellPhone for cellPhone, and must not carry both.
    expect(['cellPhone', 'mchntName', 'mchntFullName', 'ext1'].filter((name) => name in sent(BASIC))).toEqual([])
  })

  // Rows with several bad values also fix the order of the checks. The region is refused before
  // the empty full name, and 'a@bc' before the bad identity number. With 'a@bcd' the email passes,
  // so the identity number is told instead. An acctType of 0 counts as empty, and so does a
  // merchantMCCID of 1.
  test.each([
    [
      { setupProvinceCode_sheng: 7700, mchntFullName: '' },
      '西藏地区目前不在经营范围，请重新选择安装所在省或经营所在省！',
      '安装所在省',
    ],
    [{ acctType: 0, legalPerson: null, email: 'x' }, '商户类型字段为必填,不能为空!', '商户类型'],
    [{ bizLicenseCode: null }, '选择持证时,营业执照号为必填!', '营业执照号'],
    [{ merchantMCCID: 1 }, '商户MCC字段为必填,不能为空!', '商户MCC'],
    [{ email: 'a@bc', legalPersonID: '1' }, '邮箱格式不正确,请填写有效邮箱！', '邮箱'],
    [{ email: 'a@bcd', legalPersonID: '1' }, '法人身份证不正确', '法人身份证号'],
    [{ cellPhone: '12900000028' }, '联系手机号输入不正确!', '联系手机号'],
    [{ csNumber: '1390000002' }, '客服电话输入不正确!', '客服电话'],
  ])('%j is refused, and its field marked', async (merchant, message, label) => {
    await openSaved(5, merchant)
    expect(await told('下一步')).toBe(`温馨提示: ${message}`)
    expect(seen(page().querySelector('.faulty')!)).toBe(label)
    expect(backend.sentTo(BASIC)).toEqual([])
  })

  test('another area empties the levels below and moves the installation; the same one changes nothing', async () => {
    await openSaved(5, { postcode: '315000' })
    const areas = () => ['营业所在市', '营业所在区', '安装所在省', '安装所在市'].map(typed).join(' ')
    // Picking the province that is already chosen must not count as a change, or the city and
    // district would be emptied.
    await pick('营业所在省', '浙江省')
    expect(areas()).toBe('宁波市 海曙区 浙江省 宁波市')
    await pick('营业所在省', '广东省')
    expect(areas()).toBe('请选择市 请选择区 广东省 请选择市')
    expect(await choices('营业所在区')).toEqual(['请选择区'])
    await pickAll({ 营业所在市: '广州市', 安装所在省: '浙江省' })
    // The installation was just set to 浙江省 by hand. Going back to the placeholder empties the
    // district but leaves the installation alone; the real choice of 深圳市 below moves it again.
    await pick('营业所在市', '请选择市')
    expect(areas()).toBe('请选择市 请选择区 浙江省 请选择市')
    await pickAll({ 营业所在市: '深圳市', 营业所在区: '福田区' })
    expect(areas()).toBe('深圳市 福田区 广东省 深圳市')
    await tap('下一步')
    // The saved postcode 315000 belonged to the old area, so the move empties it. The manager's
    // email, filled for 浙江省 in the gateway 5 test above, is empty for 广东省.
    expect(sent(BASIC)).toMatchObject({ postcode: '', setupCityCode_sheng: '5840', businessMgnEmail: '' })
  })

  test.each([[6], [8]] as const)(
    "gateway %i: another province drops the old one's translated areas, also those still on their way",
    async (gateway) => {
      const tibet = { issuerProvinceCode: '54', issuerCityCode: '5401', issuerAreaCode: '540102' }
      const translated = {
        issuerProvinceCode_sheng: '7700',
        issuerCityCode_sheng: '7701',
        issuerAreaCode_sheng: '7702',
      }
      const installation = { setupProvinceCode_sheng: '7700', setupCityCode_sheng: '7701' }
      // Gives the same keys with empty values: as expected fields they prove that the old codes
      // are gone, as saved ones that nothing was translated yet.
      const none = (areas: object) => Object.fromEntries(Object.keys(areas).map((id) => [id, '']))
      const move = async () => {
        await pick('所在省', '浙江省')
        await pickAll({ 所在市: '宁波市', 所在区: '海曙区' })
        await tap('下一步')
      }
      await openSaved(gateway, { ...tibet, ...translated, ...installation })
      // This province is the saved one, so the pick keeps the translated 7700, and step 1 is
      // refused because of it.
      await pick('所在省', '西藏自治区')
      expect(await told('下一步')).toContain('西藏地区目前不在经营范围')
      expect(seen(page().querySelector('.faulty')!)).toBe('所在省')
      await move()
      expect(sent(BASIC)).toMatchObject({ issuerProvinceCode: '33', ...none(translated), ...none(installation) })

      await goBack()
      // The second round starts without translated codes, so opening the form asks for them.
      // Holding the answers until after move makes those for province 54 arrive when the user has
      // already chosen 33.
      const release = backend.hold(TRANSLATION)
      saved({ ...tibet, ...none(translated), ...none(installation) })
      await goBack()
      await apply(gateway)
      await move()
      release()
      await settled()
      expect(sent(BASIC)).toMatchObject({ issuerProvinceCode: '33', ...none(translated), ...none(installation) })
    },
  )

  // Gateway 5 shows translated areas, so a move made with another gateway has to reach it through
  // the saved data. After gateway 8 the district comes along; after gateway 6 it has to be chosen
  // again.
  test.each([
    [8, { 所在区: '鄞州区' }, '宁波市 鄞州区'],
    [8, { 所在市: '杭州市', 所在区: '西湖区' }, '杭州市 西湖区'],
    [6, { 所在区: '鄞州区' }, '宁波市 请选择区'],
    [6, { 所在市: '杭州市', 所在区: '西湖区' }, '杭州市 请选择区'],
  ] as const)('gateway %i: a move to %j reaches gateway 5', async (gateway, area, shown) => {
    await openSaved(gateway)
    // From here the back end stores the step and answers with what it stored. With the replaced
    // answer still in force, gateway 5 would load the old area.
    backend.restore()
    await pickAll(area)
    await tap('下一步')
    await arrivesAt('registerBank')
    await apply(5)
    expect(['营业所在省', '营业所在市', '营业所在区'].map(typed).join(' ')).toBe(`浙江省 ${shown}`)
  })

  test("translates the areas saved with another gateway, but never over the user's choice", async () => {
    const untranslated = { issuerProvinceCode_sheng: null, issuerCityCode_sheng: null, issuerAreaCode_sheng: null }
    await openSaved(5, untranslated)
    expect(backend.sentTo(TRANSLATION).map(({ fields }) => fields.id)).toEqual(['33', '3302', '330203', '33', '3302'])
    expect(['营业所在省', '营业所在市', '营业所在区'].map(typed)).toEqual(['浙江省', '宁波市', '海曙区'])

    await goBack()
    // The translation is still out while the user picks 广东省. Its late answer for 浙江省 must not
    // replace that choice, nor fill the city below it.
    const release = backend.hold(TRANSLATION)
    await apply(5)
    await pick('营业所在省', '广东省')
    release()
    await settled()
    expect(['营业所在省', '营业所在市', '安装所在市'].map(typed)).toEqual(['广东省', '请选择市', '请选择市'])
  })

  test('the dates: the issue date moves the business start, and "长期" sets the validity', async () => {
    await openSaved(5, { licPublishDate: '2018-03-01', businessStartDate: '2019-01-01', licValidity: '2030-01-01' })
    const box = page().querySelector<HTMLElement>('[role=checkbox]')!
    await tapField('执照签发日期')
    // Confirming the issue date unchanged is enough to move the business start from 2019-01-01 to
    // 2018-03-01.
    await tap('确定')
    expect(typed('开业日期')).toBe('2018-03-01')
    // Three clicks tick, untick and tick again. Unticking does not bring 2030-01-01 back: the date
    // stays 9999-12-31 until another one is picked.
    for (const ticked of ['true', 'false', 'true']) {
      box.click()
      await settled()
      expect([typed('执照有效期'), box.getAttribute('aria-checked')]).toEqual(['9999-12-31', ticked])
    }
    await tapField('执照有效期')
    await tap('确定')
    expect([typed('执照有效期'), box.getAttribute('aria-checked')]).toEqual(['9999-12-31', 'true'])
    await tapField('执照有效期')
    // Only the year is changed, so month and day stay at 12-31. A date other than 9999-12-31 takes
    // the tick away.
    await tap('2098年')
    await tap('确定')
    expect([typed('执照有效期'), box.getAttribute('aria-checked')]).toEqual(['2098-12-31', 'false'])
  })

  test('the search picker shows the current choice once, filters, and resets', async () => {
    await openSaved(6)
    await tapField('商户MCC')
    // The picker carries the label 商户所属MCCID, unlike its field, and the last match in the document
    // is read.
    const picker = () => seen([...document.querySelectorAll('[aria-label=商户所属MCCID]')].pop()!)
    expect(picker()).toBe('商户所属MCCID 请选择 洗衣店 超市 便利店 餐馆 宠物服务')
    await fillIn({ 点此搜索: '餐' })
    // The filter leaves 请选择 and the current choice 洗衣店 in place although neither contains 餐, so
    // the user can still keep or reset the choice.
    expect(picker()).toBe('商户所属MCCID 请选择 洗衣店 餐馆')
    await tap('餐馆')
    expect(typed('商户MCC')).toBe('餐馆')
    await search('商户MCC', '请选择')
    expect(await told('下一步')).toContain('商户MCC字段为必填')
  })

  test.each([DETAIL, FIELDS])('waits for %s, and offers no save while it is lost', async (path) => {
    await openList(APPROVED_MERCHANT)
    backend.fail(path)
    await apply(6)
    expect(seen(page())).toContain(RETRY)
    expect(seen(page())).not.toContain('下一步')
    backend.restore()
    await tap(RETRY)
    expect(typed('商户MCC')).toBe('便利店')
    // Its own load has told that this registration is submitted.
    expect(page().querySelectorAll('input:enabled, textarea:enabled')).toHaveLength(0)
  })

  test('a lost lookup keeps the saved choice and offers a retry', async () => {
    await openList()
    saved()
    backend.fail(AREAS)
    await apply(8)
    // The code is known but its name is not, so a neutral text stands in for it. An empty field
    // here would look as if the city had to be chosen again.
    expect(typed('所在市')).toBe('已选择')
    backend.restore()
    await tap(RETRY)
    expect([typed('所在市'), typed('所在区')]).toEqual(['宁波市', '海曙区'])
    expect(seen(page())).not.toContain(RETRY)
  })

  test('drops the load of a gateway that was left', async () => {
    await openList(APPROVED_MERCHANT)
    // The held load belongs to gateway 6, whose registration is submitted. If its late answer
    // reached the form of gateway 8, the inputs would be disabled and areas would be fetched for
    // gateway 6, which the two checks at the end rule out.
    const release = backend.hold(DETAIL)
    await apply(6)
    await goBack()
    await apply(8)
    release()
    await settled()
    expect(page().querySelectorAll('input:disabled')).toHaveLength(0)
    expect(backend.sentTo(AREAS).filter(({ fields }) => fields.gateWay === '6')).toEqual([])
  })
})

// Covers 15 and 18 characters, with a small x accepted at the end, and refuses 16. The last two
// rows have a valid length but are refused for their first two digits: 10 and 92 fail where 91
// passes.
test.each([
  ['33020319900101002x', true],
  ['910203900101002', true],
  ['3302031990010100', false],
  ['100203199001010021', false],
  ['920203199001010021', false],
])('the identity card %s passes: %s', (code, passes) => expect(IdentityCodeValid(code)).toBe(passes))

// JavaScript puts only keys below 2^32 - 1 in rising order by itself, so the twelve-digit ids
// would stay as inserted, 102332000002 first. '07' is no whole number here because of its leading
// zero, and it keeps its place between B and A.
test('options with whole numbers come first, rising, however long they are', () => {
  const captions = JSON.parse('{"B":"","102332000002":"","07":"","102332000001":"","A":"","9":""}')
  expect(optionsOf(captions).map(({ id }) => id)).toEqual(['9', '102332000001', '102332000002', 'B', '07', 'A'])
})

test('the grant sends the merchant id and tells a failure; unticked it leads to the list', async () => {
  const GRANT = '/api/merchant/app/grantTransService'
  await openList('13800000003')
  await openScreen('transService')
  backend.fail(GRANT)
  expect(await told('提交')).toBe('温馨提示: 网络异常，请稍候重试')
  backend.restore()
  await tap('提交')
  await arrivesAt('serviceApply')
  expect(sent(GRANT)).toEqual({ unionMerchantId: '800301' })

  await goBack()
  // Without the tick the button reads 下一步 instead of 提交. The two grants counted at the end are the
  // failed one and the repeated one above, so this way sends none.
  page().querySelector<HTMLElement>('[aria-label=同意授权]')!.click()
  await settled()
  await tap('下一步')
  await arrivesAt('gateWayList')
  expect(backend.sentTo(GRANT)).toHaveLength(2)
})
