import { onNewSession } from '@/session/session'
import { getMerchantId, isOtherMerchant } from '@/session/user'
import { holdLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { AliLogSrv, type LogLevel, type LogService } from './AliLogSrv'
import {
  NO_CONNECTION,
  NOT_SENT,
  NotRelayed,
  reasonOf,
  succeeded,
  type Fields,
  type PendingRequest,
  type ServerReply,
} from './backend/reply'

/** The request was refused. `reason` is the server's text, which may be empty; `text` is the message for the user. */
export interface Refused {
  outcome: 'refused'
  reply: ServerReply<Fields>
  reason: string
  text: string
}

/** No response, or an unreadable one: the result is unknown. `errmsg` is set when a relay failed. */
export interface Lost {
  outcome: 'lost'
  text: string
  errmsg?: string
}

export type Failure = Refused | Lost

/** `dropped`: the request wasn't sent, or its response is no longer wanted. There is nothing to show or to store. */
export type AskResult<Reply = ServerReply> = { outcome: 'done'; reply: Reply } | Failure | { outcome: 'dropped' }

export const isFailure = (answer: AskResult<unknown>): answer is Failure =>
  answer.outcome === 'refused' || answer.outcome === 'lost'

/** Not even our own back end has answered. After a failed relay it has. */
export const isUnanswered = (answer: AskResult<unknown>) => answer.outcome === 'lost' && answer.errmsg === undefined

/** How the message of a failure is chosen. */
export interface FailureWording {
  /** The reply's fields that hold the reason, if not `errmsg`, `errormsg`, `msg` or `returnmsg`. `des` is tried last. */
  from?: string | string[]
  /** The text of every refusal, or a function that turns the reason into advice. */
  refused?: string | ((reason: string) => string)
  /** Stands in for the reason when a refusal has none. */
  noReason?: string
  lost?: string
}

/** The cloud-log entry of a failure. */
export interface FailureLog {
  service: LogService
  title: string
  /** Logged as `sceneEntry`. */
  scene: string
  refer?: Fields
  /** 5 unless given; a function gets the description. */
  level?: LogLevel | ((description: string) => LogLevel)
  /** The refusal's reason, or the text of a lost request, unless given. */
  description?: string
  /** Logs this outcome alone. */
  only?: Failure['outcome']
}

export interface AskOptions<Reply = ServerReply, Result = Reply> {
  /** Shows the loading overlay until the response: true, or its text. */
  loading?: boolean | string
  /** Shows a failure's text in an alert: true for the title "温馨提示", or another title such as `NOTICE`. */
  alert?: boolean | string
  log?: FailureLog | ((failure: Failure) => FailureLog | undefined)
  /** What counts as success, where the operation's own rule doesn't serve. */
  done?: (reply: Reply) => boolean
  /** Turns a successful reply into the answer's `reply`. If it throws, as `required` does, the response counts as lost. */
  read?: (reply: Reply) => Result
  words?: FailureWording
  /** The answer is dropped when this no longer holds, and when the session ends unless this is {@link always}. */
  wanted?: () => boolean
  /** A timeout in milliseconds, where it is shorter than the request's own. */
  timeout?: number
}

/** As `wanted`: the result is never dropped, not even after a sign-out. Every request that moves money passes it. */
export const always = () => true

const DROPPED = { outcome: 'dropped' } as const
const USUAL_WORDS = { lost: '网络请求失败', noReason: '网络请求异常' }

/** The one way to wait for a response. Never rejects. */
export async function ask<Reply, Result = Reply>(
  request: PendingRequest<Reply | undefined>,
  options: AskOptions<Reply, Result> = {},
): Promise<AskResult<Result>> {
  const { loading, alert, log, wanted, timeout } = options
  const words = { ...USUAL_WORDS, ...request.rules?.words, ...options.words }
  const lost = (error?: unknown): Lost => ({
    outcome: 'lost',
    text: words.lost,
    ...(error instanceof NotRelayed && { errmsg: error.message }),
  })

  function judge(body: Reply | undefined): AskResult<Result> {
    const reply = body as ServerReply<Fields>
    if (body === undefined || reply.code === NOT_SENT.code) return DROPPED
    if (reply.code === NO_CONNECTION.code) return lost()
    if (options.done ? options.done(body) : succeeded(reply, request.rules?.success))
      return { outcome: 'done', reply: options.read ? options.read(body) : (body as Result) }
    const reason = reasonOf(reply, words.from)
    const { refused = (text: string) => text, noReason } = words
    const text = typeof refused === 'string' ? refused : refused(reason || noReason)
    return { outcome: 'refused', reply, reason, text }
  }

  function resultOf(body: Reply | undefined): AskResult<Result> {
    try {
      return judge(body)
    } catch (error) {
      // A programming error would otherwise look like a bad connection.
      if (error instanceof TypeError || error instanceof ReferenceError) console.error(error)
      return lost(error)
    }
  }

  const owner = getMerchantId()
  const release = loading ? holdLoading(loading === true ? '' : loading) : undefined
  let timer: ReturnType<typeof setTimeout> | undefined
  let stopListening: (() => void) | undefined
  let sessionEnded = false
  const answer = await new Promise<AskResult<Result>>((resolve) => {
    void request.then(resultOf, lost).then(resolve)
    if (timeout) timer = setTimeout(() => resolve(lost()), timeout)
    if (wanted === always) return
    stopListening = onNewSession(() => {
      sessionEnded = true
      resolve(DROPPED)
    })
  })
  clearTimeout(timer)
  stopListening?.()
  release?.()

  if (sessionEnded || wanted?.() === false) return DROPPED
  if (!isFailure(answer)) return answer
  const entry = typeof log === 'function' ? log(answer) : log
  if (entry && !isOtherMerchant(owner)) logFailure(entry, answer, words.noReason)
  if (alert) void showFailure(answer, alert === true ? undefined : alert)
  return answer
}

/** Shows a failure's text, and resolves when the alert is closed. Server texts write their line breaks as `<br>`. */
export const showFailure = ({ text }: Failure, title?: string, ok?: string) =>
  showAlert(text.replace(/<br *\/?>/gi, '\n'), { title, ok })

function logFailure(log: FailureLog, failure: Failure, noReason: string): void {
  const { service, title, scene, refer, level = 5, only = failure.outcome } = log
  if (only !== failure.outcome) return
  const description = log.description ?? (failure.outcome === 'refused' ? failure.reason || noReason : failure.text)
  const info = { title, description, refer: { sceneEntry: scene, ...refer } }
  void AliLogSrv.logger(service, typeof level === 'function' ? level(description) : level, info)
}
