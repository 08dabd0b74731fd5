import { onScopeDispose } from 'vue'
import type { AskOptions } from '@/services/ask'
import type { TransRecord } from '@/services/replies/payments'
import { askTransRecord } from '../askTransRecord'

export const TRANS_DETAIL_SCENE = 'transDetailsViewCtrl'

type Options = Pick<AskOptions, 'loading' | 'alert' | 'wanted'> & { title?: string }

/** Fetches a record for the detail screen; a failure is logged and shown. */
export const loadRecord = (bizOrderNumber: string, { title = '查询收款详情失败', ...options }: Options = {}) =>
  askTransRecord(bizOrderNumber, {
    alert: true,
    words: { refused: '网络错误', lost: '网络错误' },
    log: { service: 1, title, description: '网络错误', scene: TRANS_DETAIL_SCENE, refer: { bizOrderNumber } },
    ...options,
  })

/** `loaded` is the changed record where it has just been fetched. */
export type RecordReloadOptions = Pick<Options, 'alert'> & { loaded?: TransRecord }

type Listener = (bizOrderNumber: string, options: RecordReloadOptions) => void
const listeners = new Set<Listener>()

/** Reloads the detail that shows this record, which needn't be the one that started the change. */
export const recordChanged = (bizOrderNumber: string, options: RecordReloadOptions = {}) =>
  listeners.forEach((listener) => listener(bizOrderNumber, options))

export function onRecordChanged(listener: Listener): void {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener))
}
