import { thisSession } from '@/session/session'
import { showNotice } from '@/ui/popups'

/** Reports a success. Resolves when the alert is closed, with whether the same account is still signed in. */
export async function showSuccess(text: string): Promise<boolean> {
  const same = thisSession()
  await showNotice(text, { personal: true })
  return same()
}
