import { reactive } from 'vue'
import { readRecord } from '@/platform/native'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { onNewSession } from '@/session/session'

const NONE = {
  transCompleteTotalCount: undefined as number | undefined,
  hasTransMsg: false,
  lastTransMsg: undefined as MessageCenterItem | undefined,
  invoiceLimitExceedTotalCount: undefined as number | undefined,
  hasFPMsg: false,
  lastFPMsg: undefined as MessageCenterItem | undefined,
  vovudOruSystemMsgTotalCount: undefined as number | undefined,
  hasVovudOruSystemMsg: false,
  lastVovudOruSystemMsg: undefined as MessageCenterItem | undefined,
  newOrderTotalCount: undefined as number | undefined,
  hasTOMsg: false,
  lastTOMsg: undefined as MessageCenterItem | undefined,
  sysV2TotalCount: undefined as number | undefined,
  hasSysV2Msg: false,
  lastSysV2Msg: undefined as MessageCenterItem | undefined,
}

/** The newest message of each kind, and how many there are once the back end has said so. */
export const newestMessages = reactive({ ...NONE })

onNewSession(() => Object.assign(newestMessages, NONE))

/** What came with a message; nothing when it can't be read. */
export function readExtras(ext: string | undefined): Record<string, any> | undefined {
  try {
    return readRecord(decodeURIComponent(ext ?? ''))
  } catch {
    return undefined
  }
}

/** What a tax report's message is about. */
export const returnMsgTypeStr = (type: unknown) =>
  type === 'invoice_report_exceed'
    ? '发票抄报提醒消息'
    : type === 'invoice_report_success'
      ? '发票抄报成功消息'
      : undefined

/** Whether a system message asks for an authorisation. */
export const isAuthorisation = ({ content_type }: MessageCenterItem) =>
  content_type === 'insteadInvAuth' || content_type === 'credit'
