import { ask, type AskOptions } from '@/services/ask'
import { isDone } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { TransRecord } from '@/services/replies/payments'

type Options = Pick<AskOptions, 'loading' | 'alert' | 'log' | 'words' | 'wanted'>

/** Fetches one payment or refund. A success without a record counts as refused. */
export const askTransRecord = (bizOrderNumber: string, options: Options = {}) =>
  ask(AccountCenter.queryTransDetailView({ bizOrderNumber }), {
    ...options,
    done: (reply) => isDone(reply) && !!reply.result?.bizOrderNumber,
    read: ({ result }): TransRecord => result!,
  })
