import { askBackEnd, type GatewayOptions } from '@/invoiceGateway/askBackEnd'
import { InvoiceService, type SelfServiceLink } from '@/invoiceGateway/InvoiceService'
import { posInfoService } from '@/invoiceGateway/posInfoService'
import { returnCode } from '@/invoiceGateway/returnCode'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge } from '@/platform/native'
import type { DeviceInfo } from '@/platform/phone'
import { showFailure, type FailureLog } from '@/services/ask'
import { askNative } from '@/services/askNative'
import { isZero, required, type Fields, type ServerReply } from '@/services/backend/reply'
import { PRINT_UNKNOWN, type Printer } from '@/services/printer'
import { isOwnPlatform, user, type Code } from '@/session/user'
import { showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'

/** The ticket of a self-service invoice, as the native side prints it. */
export interface CodeInvoiceParam {
  /** The link with which the buyer completes the invoice. */
  CodeUrl: string
  totalPrice: Code
  /** The buyer's deadline. */
  getkpjzsj: string
  kpqqlsh: string
  /** The merchant's name. */
  vuvu: string | undefined
  group: Fields[]
  shbz: string
}

export const PRINTING_TICKET = `${returnCode.getMsg('010005')}...`

export const merchantName = () => (isOwnPlatform() ? user().merchant_info?.name : user().name)

export const hasOwnPrinter = () =>
  posInfoService.isSupportPos(LocalStore.getObject<DeviceInfo>('deviceInfo').model ?? '')

const withLink = (reply: ServerReply<SelfServiceLink>) => ({ ...reply, url: required(textOf(reply.url)) })

/** Asks for the link of a self-service invoice, with its deadline and remark. A reply without it counts as lost. */
export const askSelfServiceLink = (
  fpqqlsh: string,
  shId: unknown,
  options: Pick<GatewayOptions, 'loading' | 'log'> = {},
) => askBackEnd(InvoiceService.printInvoiceUrl, { fpqqlsh, shId }, { done: isZero, read: withLink, ...options })

/** Prints a ticket. A refusal and a lost reply are shown and logged, and give nothing. */
export async function printCodeInvoice(
  ticket: CodeInvoiceParam,
  { loading = false, log }: { loading?: string | false; log: Omit<FailureLog, 'service'> },
): Promise<'success' | 'needconnect' | undefined> {
  const deviceName = LocalStore.getObject<Printer>('bluetoothPrintDevice').name ?? ''
  const answer = await askNative(NativeBridge.ask('printCodeInvoice', { ...ticket, deviceName }), {
    anyResult: true,
    done: ({ result }) => result === 'success' || result === 'needconnect',
    loading,
    log: { service: 2, ...log },
  })
  if (answer.outcome === 'refused') void showFailure(answer)
  if (answer.outcome === 'lost') void showAlert(PRINT_UNKNOWN)
  return answer.outcome === 'done' ? (answer.reply.result as 'success' | 'needconnect') : undefined
}
