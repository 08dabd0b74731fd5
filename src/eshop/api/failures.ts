import { isFailure, type AskResult } from '@/services/ask'
import { showToast } from '@/ui/popups'
import { PopupTitle } from '../config/PopupTitle'

/** Shows the mall's standard toast for any failed request, and returns the result unchanged. */
export function toastFailure<Reply>(answer: AskResult<Reply>): AskResult<Reply> {
  if (isFailure(answer)) showToast(PopupTitle.NetworkException)
  return answer
}
