import { askConfirm, NOTICE, showNotice } from '@/ui/popups'
import type { PermissionRefusal } from './native'

/**
 * Asks for a permission, and once more when the user refuses it but agrees that it's needed. Gives nothing when it
 * stays refused. `again` is the question in between, `settings` what to say when the phone won't ask any more.
 */
export async function askTwice<Granted extends object>(
  ask: () => Promise<Granted | PermissionRefusal>,
  { again, settings }: { again: string; settings: string },
): Promise<Granted | undefined> {
  let answer = await ask()
  if ('refused' in answer) {
    if (answer.refused === 'reject_no_ask') return void (await showNotice(settings))
    if (!(await askConfirm(again, { title: NOTICE }))) return undefined
    answer = await ask()
  }
  return 'refused' in answer ? undefined : answer
}
