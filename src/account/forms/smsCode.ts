import { LocalStore } from '@/platform/LocalStore'
import type { StoredKey } from '@/platform/storedKeys'
import { ask, type AskOptions } from '@/services/ask'
import type { PendingRequest, ServerReply } from '@/services/backend/reply'
import { showAlert } from '@/ui/popups'

export const CODE_SENT = '验证码已发送，有效期为10分钟，请注意查收'

interface Options extends Pick<AskOptions, 'wanted' | 'done' | 'words'> {
  /** Whether the success message is the reply's `des`. */
  tellsDes?: boolean
  /** Where the token is kept that goes with the code. */
  tokenKey?: StoredKey
}

/** Waits for a request for an SMS code, tells the user what came of it, and resolves with whether it was sent. */
export async function codeSent(
  request: PendingRequest<ServerReply<{ append: { token?: string } }>>,
  { tellsDes, tokenKey, words, ...options }: Options,
): Promise<boolean> {
  const answer = await ask(request, { loading: true, alert: true, words: { from: 'result', ...words }, ...options })
  if (answer.outcome !== 'done') return false
  void showAlert((tellsDes && answer.reply.des) || CODE_SENT)
  if (tokenKey) LocalStore.set(tokenKey, answer.reply.append?.token)
  return true
}
