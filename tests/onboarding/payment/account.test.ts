/*
 * Follows step 2 of a payment application, the settlement account, for the gateways 1, 5, 6 and 8.
 * Saved entries are loaded into the form, and a save sends one record for each apiCode, made up
 * differently at each gateway. openAccount goes through step 1 first, so names typed there and the
 * loads begun there shape what step 2 shows. The tests look at three things: the records sent, the
 * values that survive going back and forth or a failure, and the way bank, province and city
 * decide on the branch.
 */
import { describe, expect, test } from 'vitest'
import { arrivesAt, backend, fillIn, loseAnswerOf, pick, seen, settled, tap, told, typed } from '../../world'
import {
  apply,
  BRANCHES,
  COMPANY_ACCOUNT,
  DETAIL,
  ENTRIES,
  fillInAccountOf8,
  goBack,
  labels,
  merchantId,
  openAccount,
  openList,
  page,
  pickAll,
  PRIVATE_ACCOUNT,
  RETRY,
  saved,
  search,
  sent,
  SETTLEMENT,
  tapField,
  WALLET_ENTRIES,
} from './road'

/**
 * Values a saved entry brings along. The tests check which of them each gateway sends back:
 * gateway 5 turns the id into marketingId, and gateway 6 puts it into the records.
 */
const STORED = { id: '7', outMerchantId: '898', transRateCode: 'M1' }
const CATEGORIES = {
  industryIdF: '2',
  industryIdS: '21',
  industryIdF_zfb: 'B',
  industryIdS_zfb: 'B1',
  industryId_zfb: '2016062900190296',
}

const records = () => sent(SETTLEMENT).data

describe('the settlement request', () => {
  test('gateway 5: four records without the closed account; a refusal leaves the form as it was', async () => {
    // The rates are stored apart in one entry: 0.6 for the other records and 0.8 for credit cards.
    await openAccount(5, [{ ...ENTRIES[5][0], ...STORED, fixFeeRate: '0.6', credit_fixFeeRate: '0.8' }])
    expect(typed('是否开通贷记卡结算')).toBe('否')
    await pickAll({ 是否开启对私帐户: '否', 是否开通贷记卡结算: '是' })
    backend.answer(SETTLEMENT, { code: 1, errmsg: '账号有误' })
    expect(await told('下一步')).toBe('温馨提示: 账号有误')

    // The names of the private account stay in the record with empty values: a closed account is
    // sent as emptied, not left out. The company's values are spread after them and win where both
    // have a name.
    const record = {
      ...Object.fromEntries(Object.keys(PRIVATE_ACCOUNT).map((name) => [name, ''])),
      ...COMPANY_ACCOUNT,
      acctName: '白露',
      acctName_public: '白露洗衣店',
      privateSelect: '0',
      publicSelect: '1',
      debitSelect: '1',
      applyType: '1',
      isSettlePrice: '0',
      settlement: 'T1',
      configHolidaySettlePrice: '0',
      bankBranchAreaCode: '999',
      transRateCode: 'M1',
      fixFeeRate: '0.6',
      credit_fixFeeRate: '0.8',
    }
    expect(records()).toEqual({
      '0005': record,
      '0007': record,
      '0010': record,
      '0011': { ...record, fixFeeRate: '0.8' },
    })
    expect(sent(SETTLEMENT)).toMatchObject({
      marketingId: '7',
      gateWay: '5',
      unionMerchantId: merchantId(),
      terminalType: '1',
    })
    // Closing the private account only kept its values out of the request. Opened again, it must
    // show them as before.
    await pick('是否开启对私帐户', '是')
    expect(['账号', '开户总行', '支行名称(对私)'].map(typed)).toEqual([
      PRIVATE_ACCOUNT.account,
      '招商银行',
      '招商银行宁波市城东支行',
    ])
  })

  test('gateway 5 for cards alone: one record, and no branch is needed at 工商银行', async () => {
    // With ext3 '3' only the record 0010 is left of the four. This bank hides the branch field, so
    // the empty branch code passes the check.
    await openAccount(5, [{ ...ENTRIES[5][0], fixFeeRate: 1 }], { ext3: '3' })
    await search('开户总行', '工商银行')
    expect(labels()).not.toContain('支行名称(对私)')
    await pick('是否暂不结算', '暂不结算')
    // Choosing to hold back settlement asks for confirmation at once; afterwards isSettlePrice
    // goes out as '1'.
    expect(await told()).toBe('温馨提示: 收款金额暂时不结算至对应账户，是否确认？')
    await tap('下一步')
    expect(Object.keys(records())).toEqual(['0010'])
    expect(records()['0010']).toMatchObject({ headBankCode: 'ICBC', bankBranchCode: '', isSettlePrice: '1' })
  })

  test('gateway 6: keeps the stored ids, and takes the branch from the first entry', async () => {
    const [wechat, alipay, debit] = ENTRIES[6]
    await openAccount(6, [
      wechat!,
      alipay!,
      { ...debit, ...STORED, bankBranchCode_public: 'other', headBankCode: null },
    ])
    expect(['支行名称', '微信二级商户类目', '支付宝三级商户类目'].map(typed)).toEqual([
      '建设银行杭州市分行营业部',
      '生活服务',
      '洗衣家纺',
    ])
    await tap('下一步')
    const card = {
      ...COMPANY_ACCOUNT,
      ...CATEGORIES,
      id: '7',
      outMerchantId: '898',
      acctName_public: '白露洗衣店',
      privateSelect: '0',
      publicSelect: '1',
      bankBranchAreaCode: '999',
      configHolidaySettlePrice: '0',
    }
    // The id and outMerchantId of the debit entry go into each record, but its transRateCode
    // doesn't. Only the wallet records 0005 and 0007 carry an industryId, each from its own
    // category tree.
    expect(records()).toEqual({
      '0005': { ...card, industryId: '311' },
      '0007': { ...card, industryId: CATEGORIES.industryId_zfb },
      '0010': card,
      '0011': card,
    })
  })

  test('gateway 1: a record for each wallet, with the limits checked and no identity for a company', async () => {
    const entry = {
      acctType: 2,
      acctName: '白露',
      account: '1',
      bankBranchProvinceCode: '33',
      bankBranchCityCode: '3302',
    }
    await openAccount(1, [{ ...WALLET_ENTRIES[0], ...STORED, ...entry, pbcBankId: 308 }, WALLET_ENTRIES[1]!])
    expect([typed('开户行'), typed('开户行所在市')]).toEqual(['招商银行', '宁波市'])
    // The limit itself is allowed: 2000000001 is refused and 2000000000 goes through.
    await fillIn({ '日限额(元)': '2000000001' })
    expect(await told('下一步')).toBe('温馨提示: 日限额或月限额不可以大于2000000000')
    await fillIn({ '日限额(元)': '2000000000' })
    await tap('下一步')
    // Numbers come out as strings, such as 308 as '308'. For acctType 2 the identity is filled
    // with fixed values instead of being asked for, and the stored ids are left out of the
    // records.
    const record = {
      ...entry,
      ...CATEGORIES,
      acctType: '2',
      pbcBankId: '308',
      idType: '99',
      idCode: 'xxx',
      dayLimit: '2000000000',
      debitSelect: '1',
      bankBranchAreaCode: '999',
      bankBranchCode: '',
      bankBranchCode_public: '',
    }
    expect(records()).toEqual({
      '0005': { ...record, industryId: '311' },
      '0007': { ...record, industryId: CATEGORIES.industryId_zfb },
    })
  })

  test('gateway 8 loads no entry, needs no branch, and is submitted by this save', async () => {
    await openAccount(8, ENTRIES[5])
    // An entry was saved, yet the holder's name is missing: this gateway doesn't fill the form
    // from it.
    expect(await told('提交申请')).toBe('温馨提示: 开户人名称字段为必填,不能为空!')
    await fillInAccountOf8()
    await tap('提交申请')
    const record = {
      acctName: '白露',
      account: PRIVATE_ACCOUNT.account,
      headBankCode: 'CMB',
      bankBranchProvinceCode: '5800',
      bankBranchCityCode: '5810',
      bankBranchAreaCode: '999',
      bankBranchCode: '',
      headBankCode_public: '',
      bankBranchCode_public: '',
      debitSelect: '1',
      settlement: 'T1',
    }
    expect(records()).toEqual({ '0010': record, '0011': { ...record, fixFeeRate: '' } })
    await arrivesAt('infomationGivenIn')
    // No later step submits this gateway's application, so the status has to change with this
    // save.
    expect(localStorage.MERCHANT_TRANS_STATUS).toBe('5')
    await tap('完成')
    await arrivesAt('gateWayList')
    expect(seen(page())).toContain('审核中 查看')
  })

  test("gateway 8's lost save is told as unknown, and isn't sent again once it has arrived", async () => {
    await openAccount(8)
    await fillInAccountOf8()
    loseAnswerOf(SETTLEMENT)
    expect(await told('提交申请')).toContain('无法确认')
    // Counted after the lost save. The next tap must find out that it has arrived and go on
    // without sending the account a second time.
    const count = backend.sentTo(SETTLEMENT).length
    await tap('提交申请')
    await arrivesAt('infomationGivenIn')
    expect(seen(page())).toContain('发送成功')
    expect(backend.sentTo(SETTLEMENT)).toHaveLength(count)
  })

  test("gateway 8's account stays in sight when step 1 finds that the lost save has arrived", async () => {
    await openAccount(8)
    await fillInAccountOf8()
    loseAnswerOf(SETTLEMENT)
    await told('提交申请')
    await goBack()
    // Step 1 notices the arrival here, and the form must still show the account that was typed.
    await tap('下一步')
    await arrivesAt('registerBank')
    expect(typed('账号')).toBe(PRIVATE_ACCOUNT.account)
    expect(seen(page())).toContain('完 成')
    expect(seen(page())).not.toContain('不显示')
  })

  test("gateway 8's account can't be changed after a lost save, until the back end refuses it", async () => {
    // Looks at the whole visible page, so one field that can still be edited makes it false.
    const isReadOnly = () => [...page().querySelectorAll('input, textarea')].every((it) => it.matches(':disabled'))
    await openAccount(8)
    await fillInAccountOf8()
    expect(isReadOnly()).toBe(false)
    backend.fail(SETTLEMENT)
    // After a lost save the account may already be stored, so a changed one could differ from it.
    // The form stays locked through a second loss and a visit to step 1, which itself remains
    // open. Only a refusal settles that nothing was taken, and then 42 can be typed and sent.
    await told('提交申请')
    await told('提交申请')
    expect([isReadOnly(), typed('账号')]).toEqual([true, PRIVATE_ACCOUNT.account])

    await goBack()
    expect(isReadOnly()).toBe(false)
    await tap('下一步')
    await arrivesAt('registerBank')
    expect([isReadOnly(), typed('账号')]).toEqual([true, PRIVATE_ACCOUNT.account])

    backend.restore()
    backend.answer(SETTLEMENT, { code: 1, errmsg: '账号有误' })
    expect(await told('提交申请')).toBe('温馨提示: 账号有误')
    expect(isReadOnly()).toBe(false)
    await fillIn({ 账号: '42' })
    backend.restore()
    await tap('提交申请')
    await arrivesAt('infomationGivenIn')
    expect(records()['0010']).toMatchObject({ account: '42' })
  })
})

// Each row spoils one valid entry, so the message comes from that change alone. '6222 02' fails
// because of its space, a branch code that isn't listed counts as empty, and acctType 1 at gateway
// 6 makes the identity number required.
test.each([
  [5, { account: '', account_public: '' }, '对私账户与对公账户不能同时为空!'],
  [5, { account: '6222 02' }, '账号(对私)字段为必填,不能为空,为纯数字!'],
  [5, { bankBranchProvinceCode: '', bankBranchCityCode: null }, '开户支行所在市(对私)字段为必填,不能为空!'],
  [5, { bankBranchCode_public: 'unlisted' }, '开户支行名称(对公)字段为必填,不能为空!'],
  [5, { applyType: null }, '申请人类型字段为必填,不能为空!'],
  [6, { acctName_public: null }, '开户名称（对公）字段为必填,不能为空!'],
  [6, { account_public: '' }, '账号字段为必填,不能为空,为纯数字!'],
  [6, { acctType: 1 }, '入账人身份证字段为必填,不能为空!'],
  [6, { headBankCode_public: null }, '支行名信息不能为空'],
] as const)('gateway %i with %j is refused', async (gateway, changes, message) => {
  await openAccount(
    gateway,
    ENTRIES[gateway]!.map((entry) =>
      'apiCode' in entry && entry.apiCode === '0010' ? { ...entry, ...changes } : entry,
    ),
  )
  expect(await told('下一步')).toBe(`温馨提示: ${message}`)
  expect(backend.sentTo(SETTLEMENT)).toEqual([])
})

test('gateway 1 asks for every required field that it shows, but not for an untouched id type', async () => {
  await openAccount(1, WALLET_ENTRIES)
  // The messages come one at a time, so each round fills in what was asked for and meets the next
  // gap. The type of identity document is never touched and never asked for, while the number 330
  // is sent.
  expect(await told('下一步')).toContain('账户类型字段为必填')
  await pickAll({ 账户类型: '对私', 开户行所在省: '浙江省', 开户行所在市: '宁波市' })
  await fillIn({ 开户名称: '白露', 账号: '1', 证件号码: '330' })
  expect(await told('下一步')).toContain('开户行字段为必填')
  await search('开户行', '农业银行')
  await pick('微信一级商户类目', '企业')
  expect(await told('下一步')).toContain('微信商户类目字段为必填')
  await pickAll({ 微信二级商户类目: '线下零售', 微信三级商户类目: '超市' })
  await tap('下一步')
  expect(records()['0005']).toMatchObject({ pbcBankId: '103', industryId: '204', idCode: '330' })
})

describe('loading the saved account', () => {
  test('a saved account number opens its account, whatever an earlier switch says', async () => {
    // privateSelect says closed, but the entry has an account number, and the number decides.
    await openAccount(5, [{ privateSelect: '0', ...ENTRIES[5][0] }])
    expect(typed('是否开启对私帐户')).toBe('是')
  })

  test('"否" for credit cards stays, also when the entry of a later load has no such member', async () => {
    const choice = () => typed('是否开通贷记卡结算')
    await openAccount(5, [{ ...ENTRIES[5][0], debitSelect: '0' }])
    expect(choice()).toBe('否')
    // The entry of the next load has no debitSelect. The choice made by the first load must not
    // fall back because of that.
    saved({}, ENTRIES[5])
    await tap('下一步')
    await arrivesAt('registerPic')
    await goBack()
    expect(choice()).toBe('否')
  })

  test('a category whose caption is no longer listed keeps its saved ids', async () => {
    const [wechat, ...others] = ENTRIES[6]
    // Neither caption leads to a listed category, so the ids can't be found through the lists and
    // the saved ones are sent. The numeric code 311 becomes '311'.
    const categoryinfo = { fisrtCategory: '个体户', secondCategory: '服务', code: 311 }
    await openAccount(6, [{ ...wechat, industryIdF: '2', industryIdS: '21', categoryinfo }, ...others])
    await tap('下一步')
    expect(records()['0005']).toMatchObject({ industryIdF: '2', industryIdS: '21', industryId: '311' })
  })

  test("has a request of its own, which step 1's retry repeats", async () => {
    await openList()
    backend.fail(DETAIL)
    await apply(5)
    backend.restore()
    saved({}, ENTRIES[5])
    await tap(RETRY)
    // Opening step 1 sends two requests for gateway 5, one for its own data and one for the
    // account. The failed attempt and the retry together make four.
    expect(backend.sentTo(DETAIL).filter(({ fields }) => fields.gateWay === '5')).toHaveLength(4)
    backend.restore()
    await tap('下一步')
    await arrivesAt('registerBank')
    expect(typed('账号')).toBe(PRIVATE_ACCOUNT.account)
  })
})

describe('branches', () => {
  test.each([
    ['bank', () => search('开户总行(对公)', '农业银行')],
    ['province', () => pick('支行所在省(对公)', '广东省')],
    ['city', () => pick('支行所在市(对公)', '宁波市')],
  ])("another %s empties that account's branch before any answer", async (_, change) => {
    await openAccount(5, ENTRIES[5])
    await search('开户总行(对公)', '建设银行')
    await pick('支行所在市(对公)', '杭州市')
    expect(typed('支行名称(对公)')).toBe('建设银行杭州市分行营业部')
    // With the lookup held, an emptied branch can only come from the change itself. Otherwise a
    // branch of the old bank or city could be saved while the answer is on its way. The private
    // account's branch must not be touched.
    backend.hold(BRANCHES)
    await change()
    expect([typed('支行名称(对私)'), typed('支行名称(对公)')]).toEqual(['招商银行宁波市城东支行', ''])
    expect(await told('下一步')).toMatch(/开户支行.*\(对公\)字段为必填/)
  })

  test('the picker names what is missing; after a reset the same bank loads its branches again', async () => {
    await openAccount(8)
    // Bank, province and city are asked for in this order, and each message names only the first
    // one missing.
    const refusal = () => tapField('支行名称').then(() => told())
    expect(await refusal()).toContain('请先选择开户总行名称(对私)')
    await search('开户总行', '招商银行')
    expect(await refusal()).toContain('请先选择支行所在省(对私)')
    await pick('开户行所在省', '浙江省')
    expect(await refusal()).toContain('请先选择支行所在市(对私)')
    await pick('开户行所在市', '舟山市')
    expect(await refusal()).toContain('该银行在该地区暂无支行信息')
    await pick('开户行所在市', '宁波市')
    // The reset drops the branches but leaves the city. Picking the same bank again must therefore
    // count as a change and send the lookup, or the list would stay empty.
    await search('开户总行', '请选择')
    await search('开户总行', '招商银行')
    expect(sent(BRANCHES)).toEqual({ stepNumber: '2', id: '3320', bank_code: 'CMB' })
    await search('支行名称', '招商银行宁波市城东支行')
    expect(typed('支行名称')).toBe('招商银行宁波市城东支行')
  })

  test('gateway 6 lets the branch be typed where none is listed, and forgets it with the city', async () => {
    await openAccount(6, ENTRIES[6])
    // No branch is listed for this city, so the field turns into a text field. What is typed goes
    // out as the name, with an empty code.
    await pick('支行所在市', '舟山市')
    await fillIn({ '无可选支行名称，请自行填写': '定海支行' })
    // A refusal keeps the form open after the request has been recorded, so the test can go on
    // with another city.
    backend.answer(SETTLEMENT, { code: 1 })
    expect(await told('下一步')).toMatch(/: ./)
    expect(records()['0010']).toMatchObject({ bankBranchName_public: '定海支行', bankBranchCode_public: '' })
    // With the lookup lost there is neither a list nor a text field. The typed name belonged to
    // the old city and must not be sent for the new one.
    backend.fail(BRANCHES)
    await pick('支行所在市', '宁波市')
    expect(labels()).not.toContain('支行名称')
    expect(await told('下一步')).toBe('温馨提示: 支行名信息不能为空')
  })

  test('gateway 6 keeps a saved branch name that was typed, until its city lists branches', async () => {
    // The same branch is put into each entry, so it doesn't matter which of them the form reads.
    // City 3420 lists no branches and the typed name is kept. City 3310 does list some, so the
    // name is dropped and one must be picked, whose code then replaces the name.
    const typedIn = (bankBranchCityCode_public: string) => {
      const branch = { bankBranchCityCode_public, bankBranchCode_public: '', bankBranchName_public: '定海支行' }
      return ENTRIES[6].map((entry) => ({ ...entry, ...branch }))
    }
    await openAccount(6, typedIn('3420'))
    await tap('下一步')
    expect(records()['0010']).toMatchObject({ bankBranchName_public: '定海支行', bankBranchCode_public: '' })

    await openAccount(6, typedIn('3310'))
    expect(await told('下一步')).toBe('温馨提示: 支行名信息不能为空')
    await search('支行名称', '建设银行杭州市城东支行')
    await tap('下一步')
    expect(records()['0010']).toMatchObject({ bankBranchName_public: '', bankBranchCode_public: '105331000002' })
  })

  test('a lost lookup keeps the saved branch until a retry names it', async () => {
    await openList()
    saved({}, ENTRIES[5])
    backend.fail(BRANCHES)
    await apply(5)
    await tap('下一步')
    await arrivesAt('registerBank')
    await tapField('支行名称(对私)')
    expect(await told()).toBe('温馨提示: 网络异常，请稍候重试')
    backend.restore()
    // The saved branch code outlives the lost lookup, so after the retry both accounts are sent
    // exactly as they were loaded.
    await tap(RETRY)
    await tap('下一步')
    expect(records()['0010']).toMatchObject({ ...PRIVATE_ACCOUNT, ...COMPANY_ACCOUNT })
  })
})

test('a return to step 1 keeps step 2, whose holders follow; a return from step 3 shows what was saved', async () => {
  await openAccount(5, ENTRIES[5])
  await fillIn({ 账号: '42' })
  await goBack()
  // The edited number 42 must survive the return, while the holder takes over the new name from
  // step 1.
  await fillIn({ 法人姓名: '白霜' })
  await tap('下一步')
  await arrivesAt('registerBank')
  const shown = () => ['账号', '开户名称', '支行名称(对私)'].map(typed)
  expect(shown()).toEqual(['42', '白霜', '招商银行宁波市城东支行'])

  const release = backend.hold(SETTLEMENT)
  await tap('下一步')
  // Tapped again while the first save is held; only one request may go out.
  await tap('下一步')
  release()
  await arrivesAt('registerPic')
  expect(backend.sentTo(SETTLEMENT)).toHaveLength(1)
  // After step 3 the form is loaded again. While that load is lost there is no 下一步, so an account
  // that wasn't loaded can't be saved.
  backend.fail(DETAIL)
  await goBack()
  expect(seen(page())).not.toContain('下一步')
  backend.restore()
  await tap(RETRY)
  await settled()
  expect(shown()).toEqual(['42', '白霜', '招商银行宁波市城东支行'])
})

test("a name that step 1 corrects replaces the saved entry's holder, also after a reload; another holder stays", async () => {
  // The private holder equals the old legalPerson; the company's holder is a name of its own.
  const holders = { acctName: '白路', acctName_public: '白露干洗店' }
  const shown = () => [typed('开户名称'), typed('开户名称（对公）')]
  await openList()
  saved({ legalPerson: '白路' }, [{ ...ENTRIES[5][0], ...holders }])
  await apply(5)
  await tap('下一步')
  await arrivesAt('registerBank')
  expect(shown()).toEqual(['白路', '白露干洗店'])

  await goBack()
  await fillIn({ 法人姓名: '白露' })
  await tap('下一步')
  await arrivesAt('registerBank')
  // Correcting 法人姓名 replaces only the private holder.
  expect(shown()).toEqual(['白露', '白露干洗店'])

  // Step 1 now loads the new name, and step 2 still the old entry.
  saved({ legalPerson: '白露' }, [{ ...ENTRIES[5][0], ...holders }])
  await tap('下一步')
  await arrivesAt('registerPic')
  await goBack()
  await goBack()
  await tap('下一步')
  await arrivesAt('registerBank')
  // The entry loaded again still says 白路, and both names of step 1 are unchanged by now. The
  // earlier correction must be remembered, or the old holder would come back.
  expect(shown()).toEqual(['白露', '白露干洗店'])
  await goBack()
  await fillIn({ 商户全称: '白露洗衣' })
  await tap('下一步')
  await arrivesAt('registerBank')
  // Each holder follows its own field: changing 商户全称 replaces the company's holder and leaves the
  // private one.
  expect(shown()).toEqual(['白露', '白露洗衣'])
})
