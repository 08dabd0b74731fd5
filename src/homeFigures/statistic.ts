import { reactive, shallowRef } from 'vue'
import { getAppEntryList } from '@/merchant/appEntries'
import { LocalStore } from '@/platform/LocalStore'
import { getInvoiceLimitExceedMsg, getNewOrderMsg, getTransCompleteMsg, getVovudOruSystemMsg } from '@/push/fetchers'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { onNewSession } from '@/session/session'
import { checkEmployeeJurisdiction2, getMerchantId, is, isMerchant, isSignedIn, type Code } from '@/session/user'
import { textOf } from '@/ui/text'
import { latest } from '@/ui/waiting'

/** The figures, and what the back end calls them. */
const FIGURES = {
  dayTransCount: 'trans_today',
  monthTransCount: 'trans_month',
  dayInvoiceCount: 'invoice_today',
  monthInvoiceCount: 'invoice_month',
  quarterInvoiceCount: 'invoice_quarter',
  monthInvoiceSe: 'invoice_se_month',
  quarterInvoiceSe: 'invoice_se_quarter',
  dayOrderCount: 'order_today',
}
type Figure = keyof typeof FIGURES

/** What stands for a figure that hasn't been loaded. Without a login there is nothing to load. */
export const noFigure = () => (isSignedIn() ? '--' : 0)

/** The shop's day, as the back end writes it. */
export const figures = reactive({} as Record<Figure, Code>)

/** False until the newest request has its response; the figures are placeholders until then. */
export const areFiguresCurrent = shallowRef(false)

function setFigures(data?: Record<string, Code>): void {
  areFiguresCurrent.value = !!data
  for (const name of Object.keys(FIGURES) as Figure[]) figures[name] = textOf(data?.[FIGURES[name]]) || noFigure()
}
setFigures()

/** Which messages the merchant receives; unknown until the back end has said so. */
export const switches = reactive<{ paymentMsg?: boolean; thirdOrderMsg?: boolean }>({})

export const isRefreshing = shallowRef(false)

export const forgetSwitches = () => void (switches.paymentMsg = switches.thirdOrderMsg = undefined)

onNewSession(() => {
  setFigures()
  forgetSwitches()
})

const newestFigures = latest()

/** Reloads the business panel. */
export async function initStatistic(): Promise<void> {
  setFigures()
  const answer = await ask(StatisticReport.statisticPanel({ merchantid: getMerchantId() }), { wanted: newestFigures() })
  if (answer.outcome === 'done') setFigures(answer.reply.data)
}

/** The switches by their stored keys, and what the back end calls them. */
export const SWITCHES = { paymentMsg: 'vovudoru_trans_notify', thirdOrderMsg: 'vovudoru_new_order' } as const

const newestSwitch = { paymentMsg: latest(), thirdOrderMsg: latest() }

async function learnSwitch(name: keyof typeof SWITCHES): Promise<void> {
  const request = AccountCenter.queryMsgConfig({ name: SWITCHES[name], merchant_id: getMerchantId() })
  const answer = await ask(request, { wanted: newestSwitch[name]() })
  if (answer.outcome !== 'done') return
  const value = answer.reply.data?.value
  switches[name] = !is(value, '0')
  LocalStore.set(name, value)
}

/** Reloads the business panel, the message switches and the newest message of each kind. */
export function initHomepageStatistic(): void {
  void initStatistic()
  void learnSwitch('paymentMsg')
  void learnSwitch('thirdOrderMsg')
  if (!isSignedIn()) return
  if (checkEmployeeJurisdiction2(2)) void getTransCompleteMsg(1, 1)
  if (isMerchant()) void getInvoiceLimitExceedMsg(1, 1)
  if (checkEmployeeJurisdiction2(3)) void getNewOrderMsg(1, 1)
  if (isMerchant()) void getVovudOruSystemMsg(1, 1)
}

/** Reloads the business panel and the entries; the icon turns for half a second, whatever comes back. */
export function refreshStatistic(): void {
  isRefreshing.value = true
  setTimeout(() => (isRefreshing.value = false), 500)
  if (!isSignedIn()) return
  void initStatistic()
  void getAppEntryList(getMerchantId())
}
