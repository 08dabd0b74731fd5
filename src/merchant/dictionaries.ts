import { shallowRef, type ShallowRef } from 'vue'
import { thisSession } from '@/account/session'
import { isTaxOfficeUser, isVaziPlat } from '@/account/user'
import { invoiceDictionary } from '@/invoice/gateway/invoiceDictionary'
import { isDone, type ServerReply } from '@/services/backend/RequestSrvData'
import { StatisticReport } from '@/services/operations/StatisticReport'

/** One choice of a report filter: the code that is sent, and the text that is shown. */
export interface Choice {
  cons: string
  consStr: string
}
type Lists<Name extends string> = Record<Name, Choice[]>

const OF_PAYMENTS = ['discountWay', 'payMethod', 'status', 'walletType'] as const
const OF_INVOICES = ['cxbz', 'fplxdm', 'source', 'status'] as const
const OF_ORDERS = ['deliveryStatus', 'deliveryWay', 'orderType', 'status', 'orderSource'] as const

// Unset until they are first known.
export const transConstantsDic = shallowRef<Lists<(typeof OF_PAYMENTS)[number]>>()
export const invoiceConstantsDic = shallowRef<Lists<(typeof OF_INVOICES)[number]>>()
export const orderConstantsDic = shallowRef<Lists<(typeof OF_ORDERS)[number]>>()

/** Fetches the lists from which the report filters are built. */
export function initConstans(): void {
  const { constantsTrans, constantsInvoice, constantsOrder } = StatisticReport
  const fields = { status_tag: isTaxOfficeUser() ? 0 : 1 }
  void fill(transConstantsDic, OF_PAYMENTS, constantsTrans(fields))
  void fill(invoiceConstantsDic, OF_INVOICES, constantsInvoice(fields))
  void fill(orderConstantsDic, OF_ORDERS, constantsOrder(fields))
}

async function fill<Name extends string>(
  dictionary: ShallowRef<Lists<Name> | undefined>,
  names: readonly Name[],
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
