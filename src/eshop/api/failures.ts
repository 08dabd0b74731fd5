import { isFailure, type AskResult } from '@/services/ask'
import { showToast } from '@/ui/popups'
import { PopupTitle } from '../config/PopupTitle'

/** Tells of a failed request in the mall's usual way, whatever the response says, and hands the answer on. */
export function toastFailure<Reply>(answer: AskResult<Reply>): AskResult<Reply> {
  if (isFailure(answer)) showToast(PopupTitle.NetworkException)
  return answer
}
