import { askDevice } from '@/invoice/gateway/askDevice'
import { requestXml } from '@/invoice/gateway/documents/requestXml'
import { SERVER_ENV } from '@/services/configuration'
import { hideLoading } from '@/ui/overlay'

// The tax office's platform in Ningbo keeps passwords of its own, by taxpayer number. Each of these gives what went
// wrong, or nothing.

async function ask(document: string): Promise<string | undefined> {
  const answer = await askDevice(document, { orgid: SERVER_ENV.ORGIDNINGBO })
  hideLoading()
  return answer.outcome === 'done' ? undefined : answer.text
}

export const sendRegionalCode = (account: string) => ask(requestXml.SENDMESSAGENINGBO(account))

/** The platform itself chooses the new password. */
export const resetRegionalPassword = (account: string, code: string) =>
  ask(requestXml.CHANGEPWDNINGBO(account, 1, code, '', ''))

export const changeRegionalPassword = (account: string, oldPassword: string, newPassword: string) =>
  ask(requestXml.CHANGEPWDNINGBO(account, 0, '', oldPassword, newPassword))
