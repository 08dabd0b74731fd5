import { refreshStatistic } from '@/home/statistic'
import { InvoiceService } from '@/invoice/gateway/InvoiceService'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import { showFailure, type Log } from '@/services/ask'
import { askNative } from '@/services/askNative'
import { SERVER_ENV } from '@/services/configuration'
import { getMerchantId, is, user, type Code } from '@/session/user'
import { hiddenCashierModalModal } from '@/state/cashier'
import { pendingPrint } from '@/state/pendingPrint'
import { go } from '@/ui/navigation'
import { holdLoading } from '@/ui/overlay'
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
    groups,
    wx_qrcode: wxcard_url,
    TotalTaxAmount: se,
    TotalPriceTax: je,
    dozudedovided: null,
  })

type SimkeyAction = 'switchSimkeyInvoice' | 'switchRedSimkeyInvoice' | 'printSimkeyInvoice'

/** "dropped": the same call is still unanswered, or the session ended. "lost": the native call failed. */
export type SimkeyOutcome = 'success' | 'needconnect' | 'refused' | 'lost' | 'dropped'

interface SimkeyOptions {
  /** Without a printer the invoice is remembered as waiting to be printed; a success clears that. */
  printsLater?: boolean
  /** Refusals and failed calls are logged with it, under the invoice service. */
  log?: Omit<Log, 'service'>
  /** How the log describes a failed call. */
  lost?: string
}

/**
 * The one call to the SIM-key device: a short overlay, then success, the pairing screen or an alert. It does nothing
 * while the same action for the same order or invoice is unanswered.
 */
export async function askSimkey(
  action: SimkeyAction,
  param?: SimkeyInvoiceParam,
  { printsLater = false, log, lost = '网络请求失败' }: SimkeyOptions = {},
): Promise<SimkeyOutcome> {
  let outcome: SimkeyOutcome = 'dropped'

  async function call(): Promise<void> {
    setTimeout(holdLoading('处理中...'), OVERLAY_MS)
    const request = param ? NativeBridge.ask(action, param) : NativeBridge.ask('printSimkeyInvoice')
    const answer = await askNative(request, {
      anyResult: true,
      words: { lost },
      done: ({ result }) => result === 'success' || result === 'needconnect',
      log: log && { service: 2, ...log },
    })
    if (answer.outcome === 'refused') showFailure(answer)
    outcome = answer.outcome === 'done' ? (answer.reply.result as SimkeyOutcome) : answer.outcome
    if (outcome === 'success' && printsLater) pendingPrint.printSimekyInvoiceAgain = false
    if (outcome === 'needconnect') void go('bluetoothMng', { printSimkeyInvoice: printsLater })
  }

  await once(call, `${action} ${param?.orderId || param?.fphm || ''}`)()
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
