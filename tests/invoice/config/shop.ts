import { readXml } from '@/invoiceGateway/documents/xml'
import type { ScreenName, ScreenParams } from '@/ui/navigation'
import { backend, openScreen, signedInAs, startApp } from '../../world'

export const OWNER = '13800000001'
export const EMPLOYEE = '13800000002'
export const PARTNER = '13800000003'
export const PLATFORM_11 = '13800000021'
/** Speaks XML, where the owner's platform speaks JSON. */
export const PLATFORM_10 = '13800000022'
export const RIZI = '13800000023'
export const NINGBO = '13800000024'

export const PASSBY = '/api/invoice/passby'

export function deviceOf(login: string) {
  const { record } = backend.shop.accounts.find(({ phone }) => phone === login)!
  return backend.shop.taxDevices.find({ merchantId: record.merchantId ?? record.qdMerchantId })!
}

/** Starts the app for an account with a chosen device. What the start itself sends is forgotten. */
export async function startAs(login: string, more?: Record<string, unknown>): Promise<void> {
  signedInAs(login, more)
  localStorage.invoice_device_config = JSON.stringify({ hasConfig: true, device: `${deviceOf(login).nsrsbh}~~01` })
  await startApp()
  backend.sent.length = 0
}

export async function openAs<Name extends ScreenName>(login: string, name: Name, params?: ScreenParams<Name>) {
  await startAs(login)
  await openScreen(name, params)
}

/** The inputs of the documents of one kind, each with the address that it went to. */
export const documents = (kind: string) =>
  backend.sent
    .filter(({ fields }) => fields.xml?.includes(`id="${kind}"`))
    .map(({ path, fields }) => ({ path, ...readXml(fields.xml).business.body.input }))
