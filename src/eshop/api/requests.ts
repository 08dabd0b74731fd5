/*
 * Describes each request of the mall as a row: which address it uses, how its fields are built and
 * how its reply is read. `withLogin` and `withoutLogin` wrap a row in an object with a `post`
 * method, and both end in the local `post`, which adds the headers and calls `doHttpPost`. With a
 * login, the merchant is looked up anew before sending, and without one nothing is sent. The only
 * state is the last payment number used for each settlement.
 */
import type { AskResult, Refused } from '@/services/ask'
import { required, type Fields } from '@/services/backend/reply'
import { textOf } from '@/ui/text'
import { PopupTitle } from '../config/PopupTitle'
import { BasePost, type MallLoginUser } from './BasePost'
import { doHttpPost, getServerUrl, isString, type BodyKind, type MallUrlKey } from './MallRequestUtil'
import {
  listOf,
  readCell,
  readPayParams,
  readPictured,
  readSettlement,
  readShopGroup,
  readSku,
  type MallGoods,
  type MallPayParams,
  type Numeric,
} from './records'

/** The platform as the payee of every payment. */
export const PAYEE = '000002'

/** The answer of a request that wasn't sent because nobody is signed in. */
export const NO_MERCHANT: Refused = { outcome: 'refused', reply: {}, reason: '', text: PopupTitle.NetworkException }

interface Row<Result> {
  urlKey: MallUrlKey
  kind?: BodyKind
  sendsUserAgent?: boolean
  read: (reply: Fields) => Result
}

type Wanted = () => boolean

function post<Result>(row: Row<Result>, fields: Fields, wanted?: Wanted): Promise<AskResult<Result>> {
  // A row that doesn't say otherwise is sent as a form and with the user agent.
  const { urlKey, kind = 'FORM', sendsUserAgent = true, read } = row
  const headers: Record<string, string> = sendsUserAgent ? { 'user-agent': BasePost.UserAgent() } : {}
  return doHttpPost(getServerUrl(urlKey), fields, headers, kind, { read, wanted })
}

const withoutLogin = <Given, Result>(row: Row<Result> & { fields: (given: Given) => Fields }) => ({
  post: (given: Given, wanted?: Wanted) => post(row, row.fields(given), wanted),
})

/**
 * `Given` falls back to void when `fields` takes the user alone, so such a request is called as
 * `post(undefined, wanted)`.
 */
const withLogin = <Result, Given = void>(
  row: Row<Result> & { fields: (user: MallLoginUser, given: Given) => Fields },
) => ({
  async post(given: Given, wanted?: Wanted): Promise<AskResult<Result>> {
    const user = await BasePost.getLoginUserInfo()
    // The caller may have lost interest while the login was looked up. Only an explicit false
    // drops the request; without a `wanted` callback it goes out.
    if (wanted?.() === false) return { outcome: 'dropped' }
    // The shared constant itself is returned, so a caller can recognise this case with `===`, as
    // the home page does. A copy would break that.
    return user ? post(row, row.fields(user, given), wanted) : NO_MERCHANT
  },
})

interface Paging {
  page: number
  pageSize: number
}

/**
 * Takes the row reader first and returns the reader of a whole reply. A `total` that is missing or
 * not numeric counts as 0.
 */
const pageOf =
  <Item>(read: (record: Fields) => Item) =>
  ({ rows, total }: Fields) => ({ rows: listOf(rows, read), count: Number(total) || 0 })

/**
 * Kept per settlement for as long as the module lives. After a reload the clock alone decides.
 */
const lastSecondOf = new Map<string, number>()

/** The pay server takes each number once, so a retry within the same second gets the next one. */
function newBizOrderNumber(settlementID: string): string {
  // Usually the clock wins. If it gives 1000 and the last number was 1000 too, 1000 + 1 is larger
  // and 1001 is used; a third try in that second gets 1002. This also holds when the clock was set
  // back.
  const second = Math.max(Math.round(Date.now() / 1000), (lastSecondOf.get(settlementID) ?? 0) + 1)
  lastSecondOf.set(settlementID, second)
  return `PL${settlementID}-${second}`
}

/** The mall's requests. Fields go out in the order in which they stand here. */
export const MallApi = {
  HomeSkuList: withLogin({
    urlKey: 'HomeSkuList',
    // The list is asked for as one page, so goods beyond the first 1000 rows aren't requested.
    fields: ({ merchantId }) => ({ merchantId, page: 1, pagesize: 1000 }),
    read: ({ rows }) => listOf(rows, readCell),
  }),
  SearchSku: withLogin({
    urlKey: 'SearchSku',
    fields: ({ merchantId }, productName: string) => ({ merchantId, productName }),
    read: ({ rows }) => listOf(rows, readShopGroup),
  }),
  SkuDetail: withoutLogin({
    urlKey: 'SkuDetail',
    fields: (specID: string | undefined) => ({ specID }),
    read: ({ result }) => readSku(result),
  }),
  SubmitProductCart: withLogin({
    urlKey: 'SubmitProductCart',
    fields: ({ merchantId }, { specID, productID, number }: { specID: string; productID: string; number: number }) => ({
      merchantId,
      specID,
      productID,
      number,
    }),
    // The content of the reply isn't used; the outcome alone tells the caller how it went.
    read: () => undefined,
  }),
  SkuPayment: withoutLogin({
    urlKey: 'SearchSku',
    // Uses the search address with `specIDs` in place of a product name. The merchant comes from
    // the caller, not from the login.
    fields: ({ merchantId, specIDs }: { merchantId: string; specIDs: string }) => ({ merchantId, specIDs }),
    read: ({ rows }) => listOf(rows, readShopGroup),
  }),
  SubmitOrder: withLogin({
    urlKey: 'SubmitOrder',
    fields: ({ merchantId, channelId, operatorId }, { id, number }: MallGoods) => ({
      merchantId,
      specID: id,
      number,
      channelId,
      operatorId,
    }),
    // `readPayParams` throws on an order that can't be paid, so whoever gets this result can rely
    // on an id and an amount.
    read: ({ des, pass }) => ({ des: textOf(des), pass: readPayParams(pass) }),
  }),
  AliPayParams: withLogin({
    urlKey: 'AliPayParams',
    sendsUserAgent: false,
    // Building these fields uses up a payment number, so it must happen once for each attempt.
    fields: ({ merchantId }, { price, desc, memo, settlementID }: MallPayParams) => ({
      merchantid: PAYEE,
      walletType: '1',
      srcAmt: price,
      source: '4',
      goods_desc: desc,
      unionMerchantId: merchantId,
      unionStoreId: '',
      memo,
      bizOrderNumber: newBizOrderNumber(settlementID),
      notifyUrl: getServerUrl('AliPayCallback'),
    }),
    read({ json }) {
      // `json` may be absent, hence the optional access.
      const payString = (json as Fields | undefined)?.payString
      return required(isString(payString) && payString)
    },
  }),
  QueryOrders: withLogin({
    urlKey: 'QueryOrders',
    kind: 'JSON',
    fields: ({ merchantId }, { statusArr, page, pageSize }: Paging & { statusArr: Numeric[] }) => ({
      statusArr,
      merchantId,
      page,
      pageSize,
    }),
    read: pageOf(readSettlement),
  }),
  QueryApps: withLogin({
    urlKey: 'QueryApps',
    // The merchant is sent as `unionMerchantId` here and the body is a form, unlike in
    // `QueryOrders`.
    fields: ({ merchantId }, { page, pageSize }: Paging) => ({
      unionMerchantId: merchantId,
      page,
      pageSize,
      status: '',
    }),
    read: pageOf(readPictured),
  }),
}
