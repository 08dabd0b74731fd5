import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { SERVER_ENV } from '@/platform/configuration'

// The tax office's platform in Ningbo keeps passwords of its own, by taxpayer number.

const send = (document: string, loading: true | string = true) =>
  askDevice(document, { orgid: SERVER_ENV.ORGIDNINGBO, loading })

export const sendRegionalCode = (account: string) => send(requestXml.SENDMESSAGENINGBO(account))

/** The platform itself chooses the new password. */
export const resetRegionalPassword = (account: string, code: string) =>
  send(requestXml.CHANGEPWDNINGBO(account, 1, code, '', ''))

export const changeRegionalPassword = (account: string, oldPassword: string, newPassword: string) =>
  send(requestXml.CHANGEPWDNINGBO(account, 0, '', oldPassword, newPassword), '载入中...')
