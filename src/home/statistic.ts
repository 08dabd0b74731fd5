/*
 * Holds the shop's figures and message switches as shared state and reloads them from the back
 * end. Starting a reload of the figures puts them back to zero and marks them as not current; a
 * good answer fills them and sets the mark again. The requests run side by side without being
 * awaited, so each checks after its answer that it is still the newest of its sort and that the
 * login hasn't changed. A new session empties all of it.
 */
import { reactive, shallowRef } from 'vue'
import { onNewSession, thisSession } from '@/account/session'
import { checkEmployeeJurisdiction2, getMerchantId, is, isMerchant, isSignedIn, type Code } from '@/account/user'
import { getAppEntryList } from '@/guards/entries'
import { LocalStore } from '@/platform/LocalStore'
import { getInvoiceLimitExceedMsg, getNewOrderMsg, getTransCompleteMsg, getVovudOruSystemMsg } from '@/push/fetchers'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { StatisticReport } from '@/services/operations/StatisticReport'
import { isDone } from '@/services/backend/RequestSrvData'
import { latest } from '@/ui/waiting'

/**
 * Kept apart from the reactive object, so that the same zeros can be copied over it at each reset.
 */
const NO_FIGURES = {
  dayTransCount: 0 as Code,
  monthTransCount: 0 as Code,
  dayInvoiceCount: 0 as Code,
  monthInvoiceCount: 0 as Code,
  quarterInvoiceCount: 0 as Code,
  monthInvoiceSe: 0 as Code,
  quarterInvoiceSe: 0 as Code,
  dayOrderCount: 0 as Code,
}

/** The shop's day, as the back end writes it. */
export const figures = reactive({ ...NO_FIGURES })

/** Until the newest question is answered, the figures are only place holders. */
export const areCurrent = shallowRef(false)

/** Which messages the merchant receives; unknown until the back end has said so. */
export const switches = reactive<{ paymentMsg?: boolean; thirdOrderMsg?: boolean }>({})

export const isRefreshing = shallowRef(false)

export const forgetSwitches = () => void (switches.paymentMsg = switches.thirdOrderMsg = undefined)

// Without this the next account would see the last one's figures and switches until its own
// answers arrive.
onNewSession(() => {
  Object.assign(figures, NO_FIGURES)
  areCurrent.value = false
  forgetSwitches()
})

const newestFigures = latest()

async function initStatistic(): Promise<void> {
  // Both marks are taken before the await, as they have to describe the moment of asking.
  const wanted = newestFigures()
  const same = thisSession()
  areCurrent.value = false
  Object.assign(figures, NO_FIGURES)
  const reply = await StatisticReport.statisticPanel({ merchantid: getMerchantId() })
  // An answer that was overtaken by a newer request, or that belongs to an earlier login, must not
  // write into the shared figures.
  if (!wanted() || !same()) return
  const data = isDone(reply) && reply.data
  // A failed reply gives false and a reply without data gives undefined. Either way the zeros stay
  // and `areCurrent` remains false.
  if (!data) return
  areCurrent.value = true
  Object.assign(figures, {
    dayTransCount: data.trans_today,
    monthTransCount: data.trans_month,
    dayInvoiceCount: data.invoice_today,
    monthInvoiceCount: data.invoice_month,
    quarterInvoiceCount: data.invoice_quarter,
    monthInvoiceSe: data.invoice_se_month,
    quarterInvoiceSe: data.invoice_se_quarter,
    dayOrderCount: data.order_today,
  })
}

const SWITCHES = { paymentMsg: 'vovudoru_trans_notify', thirdOrderMsg: 'vovudoru_new_order' } as const

/**
 * One counter for each switch: both are asked in the same breath, and with a shared counter the
 * second question would make the first one's answer unwanted.
 */
const newestSwitch = { paymentMsg: latest(), thirdOrderMsg: latest() }

async function learnSwitch(name: keyof typeof SWITCHES): Promise<void> {
  const wanted = newestSwitch[name]()
  const same = thisSession()
  const reply = await AccountCenter.queryMsgConfig({ name: SWITCHES[name], merchant_id: getMerchantId() })
  if (!wanted() || !same() || !isDone(reply)) return
  const value: Code | undefined = reply.data?.value
  // Only '0' means off; any other value of a successful reply counts as on. The value is also
  // stored under the switch's name, as it came.
  switches[name] = !is(value, '0')
  LocalStore.set(name, value)
}

/** Reloads the business panel, the message switches and the newest message of each kind. */
export function initHomepageStatistic(): void {
  void initStatistic()
  void learnSwitch('paymentMsg')
  void learnSwitch('thirdOrderMsg')
  if (!isSignedIn()) return
  // The rights 2 and 3 are those that the search asks for payments and orders, so an employee gets
  // the newest message only of what he may see.
  if (checkEmployeeJurisdiction2(2)) void getTransCompleteMsg(1, 1)
  if (isMerchant()) void getInvoiceLimitExceedMsg(1, 1)
  if (checkEmployeeJurisdiction2(3)) void getNewOrderMsg(1, 1)
  if (isMerchant()) void getVovudOruSystemMsg(1, 1)
}

/** Reloads the business panel and the entries; the icon turns for half a second, whatever comes back. */
export function refreshStatistic(): void {
  isRefreshing.value = true
  setTimeout(() => (isRefreshing.value = false), 500)
  // Stands after the timer, so the icon turns and stops for a signed-out user as well, though
  // nothing is requested.
  if (!isSignedIn()) return
  void initStatistic()
  void getAppEntryList(getMerchantId())
}
