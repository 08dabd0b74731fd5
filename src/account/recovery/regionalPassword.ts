import { askDevice } from '@/invoice/gateway/askDevice'
import { CHANGEPWD, SENDMESSAGE } from '@/invoice/gateway/requestXml'
import { SERVER_ENV } from '@/services/configuration'
import { hideLoading } from '@/ui/overlay'

// The tax office's platform in Ningbo keeps passwords of its own, by taxpayer number. Each of these gives what went
// wrong, or nothing.

async function ask(document: string): Promise<string | undefined> {
  const answer = await askDevice(document, { orgid: SERVER_ENV.ORGIDNINGBO })
  hideLoading()
  return answer.outcome === 'done' ? undefined : answer.text
}

export const sendRegionalCode = (sh: string) => ask(SENDMESSAGE({ sh }))

/** The platform itself chooses the new password. */
export const resetRegionalPassword = (sh: string, verifyCode: string) => ask(CHANGEPWD({ type: 1, sh, verifyCode }))

export const changeRegionalPassword = (sh: string, oldPassword: string, newPassword: string) =>
  ask(CHANGEPWD({ type: 0, sh, oldPassword, newPassword }))
