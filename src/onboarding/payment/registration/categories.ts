// The three levels of the merchant's category at WeChat and at Alipay.
import { AccountCenter } from '@/services/operations/AccountCenter'
import { isEmpty } from '@/ui/values'
import { ALIPAY, WECHAT } from './gateways'
import { emptyLists, loadLevel } from './lookups'
import type { Registration } from './registration'
import type { SchemaOption, Schema } from './schema'
import { clearMembers } from './values'

export const WALLETS = [
  {
    caption: '微信',
    apiCode: WECHAT,
    part: 'wx',
    saved: 'categoryinfoWX',
    lookup: AccountCenter.fetchWXCategory,
    first: 'industryIdF',
    second: 'industryIdS',
    third: 'industryId',
    secondList: 'secondItem',
    thirdList: 'thirdItem',
  },
  {
    caption: '支付宝',
    apiCode: ALIPAY,
    part: 'zfb',
    saved: 'categoryinfoZFB',
    lookup: AccountCenter.fetchZFBCategory,
    first: 'industryIdF_zfb',
    second: 'industryIdS_zfb',
    third: 'industryId_zfb',
    secondList: 'secondItem_zfb',
    thirdList: 'thirdItem_zfb',
  },
] as const
type Wallet = (typeof WALLETS)[number]

export const firstLevel = (schema: Schema, { part }: Wallet) => schema[part].industryId?.options ?? []

function loadSecondLevel(
  registration: Registration,
  wallet: Wallet,
  onAnswer?: (options: SchemaOption[]) => void,
): void {
  const id = registration.registerBankInfor[wallet.first]
  if (!isEmpty(id))
    void loadLevel(registration, wallet.secondList, () => wallet.lookup({ stepNumber: '0', id }), onAnswer)
}

function loadThirdLevel(registration: Registration, wallet: Wallet): void {
  const id = registration.registerBankInfor[wallet.second]
  if (!isEmpty(id)) void loadLevel(registration, wallet.thirdList, () => wallet.lookup({ stepNumber: '1', id }))
}

/** A saved category has the captions of its upper levels: this finds their ids, level by level. */
export function resolveCategories(registration: Registration, schema: Schema): void {
  const model = registration.registerBankInfor
  function chooseByCaption(field: string, options: SchemaOption[], caption: unknown): void {
    const option = options.find(({ name }) => name === caption)
    if (option) model[field] = option.id
  }
  for (const wallet of WALLETS) {
    const saved = registration[wallet.saved]
    const options = firstLevel(schema, wallet)
    if (!saved || !options.length) continue
    registration[wallet.saved] = undefined
    chooseByCaption(wallet.first, options, saved.fisrtCategory)
    loadSecondLevel(registration, wallet, (second) => {
      chooseByCaption(wallet.second, second, saved.secondCategory)
      loadThirdLevel(registration, wallet)
    })
  }
}

/** After the user has chosen another category: the levels below go at once. */
export function followCategoryChoice(registration: Registration, field: string): void {
  const wallet = WALLETS.find(({ first, second }) => field === first || field === second)
  if (!wallet) return
  const isFirst = field === wallet.first
  clearMembers(registration.registerBankInfor, isFirst ? [wallet.second, wallet.third] : [wallet.third])
  emptyLists(registration, isFirst ? [wallet.secondList, wallet.thirdList] : [wallet.thirdList])
  if (isFirst) loadSecondLevel(registration, wallet)
  else loadThirdLevel(registration, wallet)
}
