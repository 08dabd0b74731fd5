import { shallowRef } from 'vue'
import { isMainEdition } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { isOwnPlatform, user } from '@/session/user'
import { showDialog } from '@/ui/dialogs'
import { latest } from '@/ui/waiting'

/** The service agreement as it was last fetched: markup, or the plain text that came with a failure, often none. */
export const currentProtocol = shallowRef<{ markup?: string; text?: string }>()

/** The version that the merchant accepted; for everybody else the newest one. */
export async function agreementVersion(afterFailure: string): Promise<string> {
  if (isOwnPlatform()) return user().merchant_info?.protoVersion ?? '1.0'
  const answer = await ask(EventReport.getHighestVersion())
  return (answer.outcome === 'done' && answer.reply.result) || afterFailure
}

const newest = latest()

async function getProtocolDetail(version: string): Promise<void> {
  const wanted = newest()
  const answer = await ask(EventReport.getProtocolDetail({ version }))
  const rows = String(('reply' in answer && answer.reply.rows) || '')
  if (wanted()) currentProtocol.value = answer.outcome === 'done' && rows ? { markup: rows } : { text: rows }
}

/** Shows the service agreement of this edition. */
export function showServiceContract(): void {
  if (!isMainEdition()) return void showDialog('qdServiceModal')
  if (currentProtocol.value?.text === '') currentProtocol.value = undefined
  void agreementVersion('').then(getProtocolDetail)
  void showDialog('serviceModal')
}
