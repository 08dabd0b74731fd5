import { uniqueRates, ZERO_RATE } from '@/invoice/config/goods/rates'
import { isNegativeForm, type InvoiceLine } from '@/invoice/form/invoiceForm'
import { askTwin, type TwinOptions } from '@/invoiceGateway/askTwin'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { LocalStore } from '@/platform/LocalStore'
import { asList } from '@/services/backend/asList'
import { newInvoicePlat } from '@/session/user'
// The tax rates that the line editor offers.
import { compactDate } from '@/ui/dates'
import { textOf } from '@/ui/text'
import type { Entry } from '../entry'

const today = () => compactDate(new Date())

/** The device's rates by invoice type. They hold for one day and one device. */
function cachedRates(jsbh: string): Record<string, string[] | undefined> {
  const { date, sqslDevice } = LocalStore.getObject('sqslData')
  return date === today() && sqslDevice === jsbh ? LocalStore.getObject('hasSqsl') : {}
}

function cacheRates(jsbh: string, fplxdm: string, rates: string[]): void {
  LocalStore.setObject('hasSqsl', { ...cachedRates(jsbh), ...(rates.length && { [fplxdm]: rates }) })
  LocalStore.setObject('sqslData', { date: today(), sqslDevice: jsbh })
}

/** The line's own rate; on the newer platforms also those that its goods code allows. */
function ratesOf({ sl, kysl = '' }: InvoiceLine): string[] {
  if (!newInvoicePlat()) return [String(sl)]
  const allowed = textOf(kysl)
    .split('、')
    .filter((rate) => rate && rate !== '0')
  return [...allowed, Number(sl) ? String(sl) : ZERO_RATE]
}

/** Sorted as text. "0.1" and "0.10" are offered once, in the spelling that comes first. */
const distinct = (rates: string[]) => uniqueRates(rates).sort()

export type Rates = ReturnType<typeof useRates>

export function useRates({ form, mode }: Entry) {
  const { jsbh, fplxdm } = form
  /** What one line has added is offered for the next as well. */
  let globalSqslArr: string[] = []
  const cached = () => asList<string>(cachedRates(jsbh)[fplxdm])

  async function fetchSQSL(way: TwinOptions['form'], loading?: string): Promise<void> {
    const sentAs = way === 'json' ? 'params' : 'SQSLCXXML'
    const answer = await askTwin(
      'SQSLCX',
      { jsbh, fplxdm },
      {
        form: way,
        loading,
        wanted: () => storedDevice().device === jsbh,
        log: { title: '授权税率查询获取失败', scene: mode.scene, level: 5, only: 'lost', sentAs },
        read: ({ sqslxx }) => asList(sqslxx?.group).map(({ sl }) => textOf(sl)),
      },
    )
    if (answer.outcome !== 'done' || way === 'json') return
    globalSqslArr = answer.reply
    cacheRates(jsbh, fplxdm, answer.reply)
  }

  return {
    async getSqsl(): Promise<void> {
      if (cached().length) globalSqslArr = cached()
      else await fetchSQSL(newInvoicePlat() ? 'json' : 'document')
    },

    /** Asks the device when the rates are needed and none are cached. */
    async judgeSqsl(): Promise<void> {
      if (!isNegativeForm(form) && !cached().length) await fetchSQSL('document', '授权税率查询获取中...')
    },

    /** An open editor keeps what it has `offered`. A negative line must keep the rate of the line that it reverses. */
    optionsFor(line: InvoiceLine, offered: string[] = []): string[] {
      if (isNegativeForm(form)) return [String(line.sl)]
      const own = ratesOf(line)
      globalSqslArr = distinct([...globalSqslArr, ...own])
      return distinct([own[own.length - 1]!, ...offered, ...globalSqslArr])
    },
  }
}
