import { shallowRef, type ShallowRef } from 'vue'
import { thisSession } from '@/account/session'
import { isTaxOfficeUser, isVaziPlat } from '@/account/user'
import { invoiceDictionary } from '@/invoice/gateway/invoiceDictionary'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { isDone, type ServerReply } from '@/services/backend/RequestSrvData'

/** One choice of a report filter: the code that is sent, and the text that is shown. */
export interface Choice {
  cons: string
  consStr: string
}
type Lists<Name extends string> = Record<Name, Choice[]>

// Unset until they are first known.
export const transConstantsDic = shallowRef<Lists<'discountWay' | 'payMethod' | 'status' | 'walletType'>>()
export const invoiceConstantsDic = shallowRef<Lists<'cxbz' | 'fplxdm' | 'source' | 'status'>>()
export const orderConstantsDic =
  shallowRef<Lists<'deliveryStatus' | 'deliveryWay' | 'orderType' | 'status' | 'orderSource'>>()

/** Fetches the lists from which the report filters are built. */
export function initConstans(): void {
  const { constantsTrans, constantsInvoice, constantsOrder } = StatisticReport
  const fields = { status_tag: isTaxOfficeUser() ? 0 : 1 }
  void fill(transConstantsDic, ['discountWay', 'payMethod', 'status', 'walletType'], constantsTrans(fields))
  void fill(invoiceConstantsDic, ['cxbz', 'fplxdm', 'source', 'status'], constantsInvoice(fields))
  void fill(
    orderConstantsDic,
    ['deliveryStatus', 'deliveryWay', 'orderType', 'status', 'orderSource'],
    constantsOrder(fields),
  )
}

async function fill<Name extends string>(
  dictionary: ShallowRef<Lists<Name> | undefined>,
  names: Name[],
  asked: Promise<ServerReply>,
): Promise<void> {
  const same = thisSession()
  const reply = await asked
  if (!same() || !isDone(reply)) return
  const lists = {} as Lists<Name>
  for (const name of names) lists[name] = choices(withNewestType(name, reply.result?.[name]))
  dictionary.value = lists
}

type Texts = Record<string, string>
const nameOf = (type: string) => invoiceDictionary.fplxdmMapNameByType(type, 'C')

/** Merchants of one platform issue a type that the back end doesn't list yet. */
const withNewestType = (name: string, texts: Texts | null | undefined) =>
  name === 'fplxdm' && texts && !('028' in texts) && isVaziPlat() ? { ...texts, '028': nameOf('028') ?? '' } : texts

const isOffered = (text: string) => text !== '查询超时' && text !== '查询中' && !text.includes('百度')

/** In the order of a JavaScript record: whole numbers first, the other codes as they were sent. */
const choices = (texts: Texts | null | undefined): Choice[] =>
  Object.entries(texts ?? {})
    .map(([cons, text]) => ({
      cons,
      consStr: (invoiceDictionary.isSupportFplx(cons) && nameOf(cons)) || String(text ?? ''),
    }))
    .filter(({ consStr }) => isOffered(consStr))
