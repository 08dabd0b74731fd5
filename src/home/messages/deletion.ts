import { deleteMessages } from '@/push/deleteMessages'
import type { MessageCenterItem } from '@/services/replies/merchant'
import { thisSession } from '@/session/session'
import { unread } from '@/state/unread'
import { askConfirm, chooseAction, showNotice } from '@/ui/popups'
import type { ListedKind } from './kinds'

/** The sheet of a long press. */
async function choosesDelete(): Promise<boolean> {
  const same = thisSession()
  return (await chooseAction([{ name: '删除', danger: true }])) !== undefined && same()
}

/** Deletes one message after a question. The list is reloaded whatever the outcome, and so shows what became of it. */
export async function deleteMsg({ delKey, sendID }: MessageCenterItem, reload: () => unknown): Promise<void> {
  if (!(await askConfirm('确认删除该条信息', { personal: true }))) return
  if (!delKey) return showNotice('删除失败')
  const answer = await deleteMessages({ keys: delKey, ...(sendID && { sendID }) }, { loading: true })
  if (answer.outcome !== 'dropped') reload()
}

export async function onHoldSingleMsgMoreOperator(item: MessageCenterItem, reload: () => unknown): Promise<void> {
  if (await choosesDelete()) await deleteMsg(item, reload)
}

/** Deletes all messages of a kind. */
export async function onHoldMoreOperator({ all, fetch, flag }: ListedKind): Promise<void> {
  if (!(await choosesDelete()) || !(await askConfirm(`确认删除所有${all.label}`, { personal: true }))) return
  if ((await deleteMessages({ keys: all.keys, is_or_keys: 1 })).outcome !== 'done') return
  fetch.forget()
  unread[flag] = 0
}
