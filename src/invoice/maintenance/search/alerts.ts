import { showFailure, type Failure } from '@/services/ask'
import { back, screens } from '@/ui/navigation'
import { NOTICE, showAlert } from '@/ui/popups'

const RETURN = '返回'

/** The alert of the screens that search a device's invoices. */
export const showSearchAlert = (text: string) => void showAlert(text, { ok: RETURN })

/** A refusal in that alert; a lost request in the usual one. */
export const showSearchFailure = (failure: Failure) =>
  void (failure.outcome === 'refused' ? showFailure(failure, undefined, RETURN) : showFailure(failure, NOTICE))

/** Shows why the platform can't serve this screen, and then leaves it. */
export async function showFailureAndLeave(failure: Failure): Promise<void> {
  const visit = screens.current
  await showFailure(failure, NOTICE)
  if (screens.current === visit) await back()
}
