import { refreshStatistic } from '@/homeFigures/statistic'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import { showFailure, type FailureLog } from '@/services/ask'
import { askNative, type NativeResult } from '@/services/askNative'
import { asList } from '@/services/backend/asList'
import { isCode } from '@/services/backend/reply'
import { thisSession } from '@/session/session'
import { rememberedRequest } from '@/session/unsettled'
import { getMerchantId, is, user, type Code } from '@/session/user'
import { hiddenCashierModalModal } from '@/state/cashier'
import { pendingPrint } from '@/state/pendingPrint'
import { go } from '@/ui/navigation'
import { holdLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'

const OVERLAY_MS = 1000

const isSet = (name: string) => is(LocalStore.getObject('merchant_config')[name], '1')

export const isSimkeyUser = () => user().tag === 'simkey' && LocalStore.get('PLAT') === 'ANDROID'
/** A payment is invoiced without asking. */
export const isInvoiceDirect = () => isSet('pos_trans_2_invoice_direct')
/** SIM-key invoices are issued only for payments. */
export const isOnlyTransInvoice = () => isSet('pos_only_trans_2_invoice')

export type SimkeyInvoiceParam = Record<string, unknown> & { orderId?: string | null }

/** The caller's fields with those that every SIM-key action gets. */
export function simkeyParam(fields: SimkeyInvoiceParam): SimkeyInvoiceParam {
  const { taxTel, travelTel, name: SalerName, nsrsbh: SalerTaxID } = LocalStore.getObject('merchantDetail')
  const seller = Object.entries({ taxTel, travelTel, SalerName, SalerTaxID }).filter(([, value]) => value !== undefined)
  return Object.assign(
    {
      ...fields,
      INVOCE_ADD_URL: InvoiceService.invoice_add(),
      token: SERVER_ENV.get('TOKEN'),
      unionMerchantId: getMerchantId(),
      'User-Agent': '',
    },
    ...seller.map(([field, value]) => ({ [field]: value })),
  )
}

type IssuedInvoice = Partial<
  Record<'fpdm' | 'fphm' | 'kprq' | 'se' | 'je' | 'tqm_url' | 'tqm' | 'groups' | 'wxcard_url', unknown>
>

/** The record for printing or reversing an invoice that was issued. */
export const fetchSimkeyInoviceParam = ({
  fpdm,
  fphm,
  kprq,
  se,
  je,
  tqm_url,
  tqm,
  groups,
  wxcard_url,
}: IssuedInvoice) =>
  simkeyParam({
    fpdm,
    fphm,
    InvoiceCode: fpdm,
    InvoiceNumber: fphm,
    kprq,
    se,
    je,
    tqm_url,
    tqm,
    groups: typeof groups === 'string' ? groups : JSON.stringify(asList(groups)),
    wx_qrcode: wxcard_url,
    TotalTaxAmount: se,
    TotalPriceTax: je,
    dozudedovided: null,
  })

type SimkeyAction = 'switchSimkeyInvoice' | 'switchRedSimkeyInvoice' | 'printSimkeyInvoice'

/** "dropped": the same call is still unanswered, the user went back, or the session ended. "lost": result unknown. */
export type SimkeyOutcome = 'success' | 'needconnect' | 'refused' | 'lost' | 'dropped'

interface SimkeyOptions {
  /** Without a printer the invoice is remembered as waiting to be printed; a success clears that. */
  printsLater?: boolean
  /** Refusals and failed calls are logged with it, under the invoice service. */
  log?: Omit<FailureLog, 'service'>
  /** How the log describes a failed call. */
  lost?: string
}

// A SIM-key merchant has no list of invoices to look into.
const MAYBE_ISSUED = '发票可能已开具，请先在“报表”的“本日开票额”中核对'
const MAYBE_REVERSED = '这张发票的负数发票可能已开具，请先在“报表”的“本日开票额”中核对。是否仍要开具？'
const maybeInvoiced = (amounts: string) =>
  `此前 ${amounts} 元的发票可能已开具，请先在“报表”的“本日开票额”中核对。是否仍要开票？`
const paymentInvoiced = (amounts: string) =>
  `这笔收款已提交开票（${amounts} 元），请先在“收款详情”中核对。是否仍要开票？`

/** A reply without a result, or with a timeout, doesn't say whether the device has issued. */
const saysNothing = ({ result }: NativeResult) => !isCode(result) || is(result, 'timeout', 'query_timeout')

async function callDevice(
  action: SimkeyAction,
  param: SimkeyInvoiceParam | undefined,
  { printsLater = false, log, lost = '网络请求失败' }: SimkeyOptions,
): Promise<SimkeyOutcome> {
  const issues = action !== 'printSimkeyInvoice'
  setTimeout(holdLoading('处理中...'), OVERLAY_MS)
  const request = param ? NativeBridge.ask(action, param) : NativeBridge.ask('printSimkeyInvoice')
  const answer = await askNative(request, {
    anyResult: true,
    words: { lost },
    done(reply) {
      if (issues && saysNothing(reply)) throw new Error('Unknown result')
      return is(reply.result, 'success', 'needconnect')
    },
    log: log && { service: 2, ...log },
  })
  if (answer.outcome === 'refused') void showFailure(answer)
  if (answer.outcome === 'lost' && issues) void showAlert(MAYBE_ISSUED)
  const outcome = answer.outcome === 'done' ? (answer.reply.result as SimkeyOutcome) : answer.outcome
  if (outcome === 'success' && printsLater) pendingPrint.printSimekyInvoiceAgain = false
  if (outcome === 'needconnect') void go('bluetoothMng', { printSimkeyInvoice: printsLater })
  return outcome
}

/** A request that issues. The next one with its `subject` asks the question, except after a `settledBy` outcome. */
interface Issuing {
  subject: string
  amount: string
  question: (amounts: string) => string
  settledBy: SimkeyOutcome[]
}

function issuingOf(action: SimkeyAction, param: SimkeyInvoiceParam): Issuing | undefined {
  const { orderId, paymoney, fpdm, fphm, je } = param
  if (action === 'printSimkeyInvoice') return undefined
  if (action === 'switchRedSimkeyInvoice')
    return {
      subject: `SIM-key reversal of ${textOf(fpdm)} ${textOf(fphm)}`,
      amount: textOf(je),
      question: () => MAYBE_REVERSED,
      // Without a printer the device may have issued too.
      settledBy: ['success', 'refused'],
    }
  const amount = textOf(paymoney)
  return orderId
    ? // A payment gets one invoice, so a success is remembered too.
      { subject: `SIM-key invoice for payment ${orderId}`, amount, question: paymentInvoiced, settledBy: ['refused'] }
    : { subject: 'SIM-key invoice', amount, question: maybeInvoiced, settledBy: ['success', 'needconnect', 'refused'] }
}

async function issueOnDevice(
  { subject, amount, question, settledBy }: Issuing,
  call: () => Promise<SimkeyOutcome>,
): Promise<SimkeyOutcome> {
  const [request, sameSession] = [rememberedRequest(subject), thisSession()]
  if (!(await request.maySend(question))) return 'dropped'
  const settle = request.add(amount)
  const outcome = await call()
  const wasNotSent = outcome === 'dropped' && sameSession()
  if (wasNotSent || settledBy.includes(outcome)) settle(is(outcome, 'success', 'needconnect'))
  return outcome
}

/**
 * The one call to the SIM-key device: a short overlay, then success, the pairing screen or an alert. It does nothing
 * while the same action for the same order or invoice is unanswered. It asks before it repeats an invoice or a reversal
 * whose result is unknown, and before it issues a second invoice for a payment.
 */
export async function askSimkey(
  action: SimkeyAction,
  param?: SimkeyInvoiceParam,
  options: SimkeyOptions = {},
): Promise<SimkeyOutcome> {
  const issuing = param && issuingOf(action, param)
  const call = () => callDevice(action, param, options)
  const lock = issuing?.subject ?? `${action} ${param?.fphm || ''}`
  let outcome: SimkeyOutcome = 'dropped'
  await once(async () => {
    outcome = await (issuing ? issueOnDevice(issuing, call) : call())
  }, lock)()
  return outcome
}

/** Issues and prints the invoice of a payment. */
export async function simKeyRequestInvoice(paymoney: Code, orderId: string): Promise<void> {
  const outcome = await askSimkey('switchSimkeyInvoice', simkeyParam({ paymoney, orderId }), { printsLater: true })
  if (outcome !== 'needconnect') return
  hiddenCashierModalModal()
  refreshStatistic()
}

/** Prints the invoice that waited for a printer. */
export const reprintSimkeyInvoice = () => askSimkey('printSimkeyInvoice', undefined, { printsLater: true })
