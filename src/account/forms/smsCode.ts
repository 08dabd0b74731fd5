import { LocalStore } from '@/platform/LocalStore'
import { isDone, type ServerReply } from '@/services/backend/RequestSrvData'
import { wordsOf } from '@/services/backend/wordsOf'
import { showAlert } from '@/ui/popups'

export const CODE_SENT = '验证码已发送，有效期为10分钟，请注意查收'

interface Answering {
  /** Whether whoever asked still waits for it. */
  same: () => boolean
  isSent?: (reply: ServerReply) => boolean
  /** Where the reply says that the code was sent, and where that it wasn't. */
  sentIn?: string
  refusedIn?: string
  /** Where the token is kept that goes with the code. */
  tokenKey?: string
}

/** Tells the user what came of a request for an SMS code. */
export async function codeSent(
  asked: Promise<ServerReply>,
  { same, isSent = isDone, sentIn = '', refusedIn = 'result', tokenKey }: Answering,
): Promise<boolean> {
  const reply = await asked
  if (!same()) return false
  const sent = isSent(reply)
  void showAlert(sent ? wordsOf(reply, sentIn, CODE_SENT) : wordsOf(reply, refusedIn))
  if (sent && tokenKey) LocalStore.set(tokenKey, reply.append?.token)
  return sent
}
