import { shallowRef } from 'vue'

const KINDS = ['trans_complete', 'invoice_limit_exceed', 'new_order', 'vovudOru_System_Msg'] as const
export type CardKind = (typeof KINDS)[number]

/** The home page shows its message cards by these numbers, the smallest first. */
const order = [0, 1, 2, 3]
export const MsgFields = shallowRef<{ message_type: CardKind; MsgSeq: number }[]>([])

/** @public */
export const getMessageTypes = () => [...KINDS]
export const getMsgSeq = () => [...order]

export const initMsgFields = () =>
  void (MsgFields.value = KINDS.map((message_type, at) => ({ message_type, MsgSeq: order[at]! })))

/** Moves the card of a message that has just come to the front. */
export function upMsg(kind: CardKind): void {
  const first = Math.min(...order)
  const at = KINDS.indexOf(kind)
  if (at < 0) return
  if (order[at] !== first) order[at] = first - 1
  initMsgFields()
}
