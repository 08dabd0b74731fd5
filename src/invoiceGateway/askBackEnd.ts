import { ask, type AskResult, type AskOptions, type Failure, type FailureLog } from '@/services/ask'
import { NotRelayed, reasonOf, succeeded, type PendingRequest, type ServerReply } from '@/services/backend/reply'
import { returnCode } from './returnCode'

/** A log entry of the invoice service. Unless a `level` is given it is 4 for expected failures and 5 for the rest. */
export interface GatewayLog extends Omit<FailureLog, 'service'> {
  /** The name under which `refer` holds the request as the caller built it. Not for requests with a password. */
  sentAs?: string
}

/** The options of `ask`, for the gateway. */
export interface GatewayOptions<Reply = ServerReply, Result = Reply> extends Omit<AskOptions<Reply, Result>, 'log'> {
  log?: GatewayLog | ((failure: Failure) => GatewayLog | undefined)
}

/** `ask` with the gateway's log entry; `sent` is the request's text for it. */
export function askGateway<Reply, Result = Reply>(
  request: PendingRequest<Reply>,
  sent: string,
  { log, ...options }: GatewayOptions<Reply, Result>,
): Promise<AskResult<Result>> {
  function entry(failure: Failure): FailureLog | undefined {
    const given = typeof log === 'function' ? log(failure) : log
    if (!given) return undefined
    const refer = { ...given.refer, ...(given.sentAs && { [given.sentAs]: sent }) }
    return { service: 2, level: returnCode.getLogLevel, ...given, refer }
  }
  return ask(request, { ...options, log: entry })
}

/** Calls an operation of `InvoiceService` with one argument: its fields, or a serial number. */
export const askBackEnd = <Given, Reply, Result = Reply>(
  operation: (given: Given) => PendingRequest<Reply>,
  given: NoInfer<Given>,
  options: GatewayOptions<Reply, Result> = {},
) => askGateway(operation(given), typeof given === 'string' ? given : JSON.stringify(given), options)

/** For replies whose refusal says only that the request didn't get through: it counts as lost. */
export function requireRelayed<Reply extends ServerReply>(reply: Reply): Reply {
  if (!succeeded(reply)) throw new NotRelayed(reasonOf(reply))
  return reply
}
