import { isMerchant } from '@/session/user'
import { showDialog } from '@/ui/dialogs'

/** A message that asks for an authorisation. */
export interface AuthRequest {
  message: string
  title: string
  extras: Record<string, any>
  type: string
  bigType: string
}

/** Only the merchant answers authorisations. A new request takes the place of one that is still open. */
const show = (authInfo?: AuthRequest) => void (isMerchant() && showDialog('authConfirmModal', { authInfo }))

/** Asks the merchant to let a salesman issue invoices in the shop's name. */
export const showAuthConfirmModal = () => show()

/** Asks the merchant for the authorisation that a message wants, such as a credit check. */
export const showAuthConfirmComModal = (request: AuthRequest) => show(request)
