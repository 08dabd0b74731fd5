/*
 * Gives the payment registration tests a common way through the app, along with the data that lets
 * a step pass. A test usually signs in and opens the list with openList, replaces the DETAIL
 * answer with saved, and enters the form with apply; openAccount does all of that and goes on to
 * the second step. The helpers find fields by their visible label on the top screen. They share
 * the signed-in user in localStorage and the simulator's replaced answers, so the order of the
 * calls matters.
 */
import type { Fields } from '../../../simulator/backend/fields.ts'
import {
  arrivesAt,
  backend,
  fillIn,
  lastTo,
  openScreen,
  pick,
  seen,
  settled,
  signedInAs,
  startApp,
  tap,
} from '../../world'

export const DETAIL = '/api/payRegister/detail'
export const FIELDS = '/api/payRegister/fields'
export const BASIC = '/api/payRegister/basic'
export const SETTLEMENT = '/api/payRegister/settlement'
export const UPLOAD = '/api/payRegister/images'
export const DELETE = '/api/payRegister/deleteImages'
export const COMMIT = '/api/payRegister/commit'
export const AREAS = '/api/commonData/multiStep/fetchArea'
export const BRANCHES = '/api/commonData/shengPay/fetchBankBranchInfo'

const NEW_MERCHANT = '13800000028'
export const APPROVED_MERCHANT = '13800000001'
export const RETRY = '加载失败，点击重试'

export type Gateway = 1 | 5 | 6 | 8

/** The screen on top, without the one that is sliding out. */
export const page = () =>
  [...document.querySelectorAll<HTMLElement>('.stack > .layer')].findLast((it) => it.style.display !== 'none')!
export const labels = () => [...page().querySelectorAll('.van-field__label')].map((label) => seen(label))
/**
 * Read anew at each call, so it follows the login of the running test. It needs a signed-in user,
 * and gives text because request fields are compared as text.
 */
export const merchantId = () => String(JSON.parse(localStorage.USER_MODEL_BD).merchantId)

/** The last request without its envelope. */
export function sent(path: string): Fields {
  // Matches names, not values: app followed by a capital letter is dropped, while a name such as
  // applyType stays. Without a request to the path the result is an empty object.
  const envelope = /^(app[A-Z]\w*|token|patchVersion|orgid|userPhone)$/
  return Object.fromEntries(Object.entries(lastTo(path) ?? {}).filter(([name]) => !envelope.test(name)))
}

/**
 * The default login has no submitted registration, so its forms can be edited; APPROVED_MERCHANT
 * opens one that can only be read.
 */
export async function openList(login = NEW_MERCHANT): Promise<void> {
  signedInAs(login)
  await startApp()
  await openScreen('gateWayList')
}

/** As the list's button does; gateway 1 has none. */
export async function apply(gateway: Gateway): Promise<void> {
  const { updateMerchantGateWay } = await import('@/onboarding/payment/registration/registration')
  // Not awaited, since arriving at the form is what counts. The form's own load may still be held
  // or failed by the test at that point.
  void updateMerchantGateWay(String(gateway), '')
  await arrivesAt('merchantBaseInfo')
}

export async function goBack(): Promise<void> {
  void (await import('@/ui/navigation')).back()
  await settled()
}

/**
 * The label must match exactly and lie on the top screen. The click goes to the input beside it,
 * which is what opens a date or search picker; an unknown label throws.
 */
export async function tapField(label: string): Promise<void> {
  const labels = [...page().querySelectorAll<HTMLElement>('.van-field__label')]
  labels
    .find((it) => seen(it) === label)!
    .parentElement!.querySelector<HTMLElement>('input, textarea')!
    .click()
  await settled()
}

/** Chooses in the search picker. */
export async function search(label: string, name: string): Promise<void> {
  await tapField(label)
  await tap(name)
}

/**
 * Goes one by one in the order written, because the options of a city or district exist only after
 * the level above is chosen. Callers therefore list the province before the city.
 */
export async function pickAll(choices: Record<string, string>): Promise<void> {
  for (const [label, text] of Object.entries(choices)) await pick(label, text)
}

const AREA = { issuerProvinceCode: '33', issuerCityCode: '3302' }
/**
 * The same place as in AREA in the other set of codes: 33 is 3300 here, 3302 is 3320, and the
 * district 330203 is 3321.
 */
const SHENG_AREA = { issuerProvinceCode_sheng: '3300', issuerCityCode_sheng: '3320', issuerAreaCode_sheng: '3321' }

/** A saved merchant that passes step 1 of every gateway. */
const MERCHANT = {
  mchntFullName: '白露洗衣店',
  mchntName: '白露',
  address: '柳汀街 1 号',
  legalPerson: '白露',
  legalPersonID: '33020319900101002X',
  cellPhone: '19900000028',
  csNumber: '16600000028',
  hasCert: 1,
  bizLicenseCode: '92330203MA2DEMO28X',
  licIssuingAuthority: '工商局',
  acctType: 1,
  ext3: '2',
  shopOwnership: 0,
  policyNo: 'null',
  merchantMCCID: 7210,
  ...AREA,
  ...SHENG_AREA,
  issuerAreaCode: '330203',
  issuerAreaCode_foiou: '330203',
  setupProvinceCode_sheng: '3300',
  setupCityCode_sheng: '3320',
  setupAddress: '柳汀街 1 号',
}

/**
 * Values given here replace those of MERCHANT, so null empties a field that would otherwise pass.
 * Call it before the screen loads; the answer then stays until it is replaced or restored.
 */
export function saved(merchant: Fields = {}, settlements: Fields[] = []): void {
  backend.answer(DETAIL, { code: 0, merchant: { ...MERCHANT, ...merchant }, settlements })
}

/** Passes step 1 with a saved merchant. Later loads get what the back end really holds. */
export async function openAccount(gateway: Gateway, settlements: Fields[] = [], merchant: Fields = {}): Promise<void> {
  await openList()
  saved(merchant, settlements)
  await apply(gateway)
  backend.restore()
  await tap('下一步')
  await arrivesAt('registerBank')
}

export const PRIVATE_ACCOUNT = {
  account: '6222020000000000001',
  headBankCode: 'CMB',
  bankBranchProvinceCode: '3300',
  bankBranchCityCode: '3320',
  bankBranchCode: '308332000002',
}
/**
 * The suffix keeps these names apart from those of PRIVATE_ACCOUNT, so one entry can hold both
 * accounts, as the one for gateway 5 does.
 */
export const COMPANY_ACCOUNT = {
  account_public: '3901000001',
  headBankCode_public: 'CCB',
  bankBranchProvinceCode_public: '3300',
  bankBranchCityCode_public: '3310',
  bankBranchCode_public: '105331000001',
}
/**
 * One code is a number and the other is text too long to be held exactly as a number, so both
 * forms have to be handled.
 */
export const WALLET_ENTRIES = [
  { apiCode: '0005', categoryinfo: { fisrtCategory: '个体工商户', secondCategory: '生活服务', code: 311 } },
  { apiCode: '0007', categoryinfo: { fisrtCategory: '生活服务', secondCategory: '洗衣', code: '2016062900190296' } },
]
/** Saved entries that pass step 2. */
export const ENTRIES = {
  5: [{ apiCode: '0010', ...PRIVATE_ACCOUNT, ...COMPANY_ACCOUNT, applyType: 1, isSettlePrice: 2 }],
  6: [
    { ...WALLET_ENTRIES[0], ...COMPANY_ACCOUNT },
    WALLET_ENTRIES[1]!,
    { apiCode: '0010', ...COMPANY_ACCOUNT, acctName_public: '白露洗衣店' },
  ],
}

/**
 * Fills the account as far as the city of the bank and chooses no branch. The head bank goes
 * through the search picker, the areas through ordinary picks, province first.
 */
export async function fillInAccountOf8(): Promise<void> {
  await fillIn({ 开户名称: '白露', 账号: PRIVATE_ACCOUNT.account })
  await search('开户总行', '招商银行')
  await pickAll({ 开户行所在省: '广东省', 开户行所在市: '广州市' })
}
