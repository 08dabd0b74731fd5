import { shallowRef } from 'vue'
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { ask } from '@/services/ask'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { onNewSession } from '@/session/session'
import { isTaxOfficeUser, isVaziPlat } from '@/session/user'
import type { FilterGroup } from '@/ui/lists/filter'

/** One choice of a report filter: the code that is sent, and the text that is shown. */
export interface Choice {
  cons: string
  consStr: string
}

function dictionary<Name extends string>(operation: typeof StatisticReport.constantsTrans, names: Name[]) {
  /** Unset until it is first loaded. */
  const lists = shallowRef<Record<Name, Choice[]>>()
  onNewSession(() => (lists.value = undefined))

  async function fetch() {
    const answer = await ask(operation({ status_tag: isTaxOfficeUser() ? 0 : 1 }))
    if (answer.outcome === 'done') {
      const fetched = {} as Record<Name, Choice[]>
      for (const name of names) fetched[name] = choices(withNewestType(name, answer.reply.result?.[name]))
      lists.value = fetched
    }
    return answer.outcome
  }

  /** The groups of a filter sheet, given their titles by list. Fetches the dictionary when it isn't there yet. */
  async function filterGroups<Shown extends Name>(titles: Record<Shown, string>) {
    // In simplified mode nothing is asked, and the groups stay empty.
    if (!lists.value && (await fetch()) !== 'dropped' && !lists.value) return undefined
    return (Object.keys(titles) as Shown[]).map((name): FilterGroup<Shown> => ({
      name,
      title: titles[name],
      choices: (lists.value?.[name] ?? []).map(({ cons, consStr }) => ({ value: cons, text: consStr })),
    }))
  }

  return Object.assign(lists, { fetch, filterGroups })
}

const { constantsTrans, constantsInvoice, constantsOrder } = StatisticReport
export const transConstantsDic = dictionary(constantsTrans, ['discountWay', 'payMethod', 'status', 'walletType'])
export const invoiceConstantsDic = dictionary(constantsInvoice, ['cxbz', 'fplxdm', 'source', 'status'])
export const orderConstantsDic = dictionary(constantsOrder, [
  'deliveryStatus',
  'deliveryWay',
  'orderType',
  'status',
  'orderSource',
])

/** Fetches the lists from which the report filters are built. */
export const initConstans = () =>
  [transConstantsDic, invoiceConstantsDic, orderConstantsDic].forEach((lists) => void lists.fetch())

type Texts = Record<string, string>
const nameOf = (type: string) => invoiceDictionary.fplxdmMapNameByType(type, 'C')

/** Merchants of one platform issue a type that the back end doesn't list yet. */
const withNewestType = (name: string, texts: Texts | null | undefined) =>
  name === 'fplxdm' && texts && !(INVOICE_TYPE.electronicSpecial in texts) && isVaziPlat()
    ? { ...texts, [INVOICE_TYPE.electronicSpecial]: nameOf(INVOICE_TYPE.electronicSpecial) ?? '' }
    : texts

const isOffered = (text: string) => text !== '查询超时' && text !== '查询中' && !text.includes('百度')

const PAYMENT_STATUSES = ['s', 'r', 'c', 'p', 'y', 'ys', 'yc', 'ysc']

/** iOS reorders the members of a response, so the order is our own: numbers, payment statuses, then the alphabet. */
function rank(code: string): number {
  if (/^\d+$/.test(code)) return Number(code)
  return 1e9 + (PAYMENT_STATUSES.includes(code) ? PAYMENT_STATUSES.indexOf(code) : PAYMENT_STATUSES.length)
}

const choices = (texts: Texts | null | undefined): Choice[] =>
  Object.entries(texts ?? {})
    .sort(([a], [b]) => rank(a) - rank(b) || (a < b ? -1 : 1))
    .map(([cons, text]) => ({
      cons,
      consStr: (invoiceDictionary.isSupportFplx(cons) && nameOf(cons)) || String(text ?? ''),
    }))
    .filter(({ consStr }) => isOffered(consStr))
