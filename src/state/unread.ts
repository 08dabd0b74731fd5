import { reactive } from 'vue'
import { onNewSession } from '@/session/session'

const NONE = { unread_msg: 0, excessInvoiceMsg: 0, third_order_msg: 0, vovudOru_System_Msg: 0, sys_v2_msg: 0 }

/** Which kinds of messages hold something new: 1 or 0 each. */
export const unread = reactive({ ...NONE })
onNewSession(() => Object.assign(unread, NONE))
