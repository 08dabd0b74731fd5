import { onScopeDispose } from 'vue'
import { askTransRecord } from '../askTransRecord'

export const SCENE = 'transDetailsViewCtrl'

/** Fetches a record for the detail screen; a failure is logged and shown. */
export const loadRecord = (
  bizOrderNumber: string,
  { title = '查询收款详情失败', ...options }: { title?: string; loading?: string; wanted?: () => boolean } = {},
) =>
  askTransRecord(bizOrderNumber, {
    alert: true,
    words: { refused: '网络错误', lost: '网络错误' },
    log: { service: 1, title, description: '网络错误', scene: SCENE, refer: { bizOrderNumber } },
    ...options,
  })

const listeners = new Set<(bizOrderNumber: string) => void>()

/** Reloads the detail that shows this record, which needn't be the one that started the change. */
export const recordChanged = (bizOrderNumber: string) => listeners.forEach((listener) => listener(bizOrderNumber))

export function onRecordChanged(listener: (bizOrderNumber: string) => void): void {
  listeners.add(listener)
  onScopeDispose(() => listeners.delete(listener))
}
