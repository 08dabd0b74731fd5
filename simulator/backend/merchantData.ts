import type { Account } from './shop.ts'
import type { TaxDevice } from './taxDevice/device.ts'

/** How a merchant differs from the usual one. It stands on the merchant's own account and holds for the employees too. */
export interface MerchantData {
  /** The invoice platform: "1" on our own platform and none on the partner's, unless given. */
  platformCode?: string
  /** The status of the invoice, take-out and payment services; each is opened unless given. */
  statuses?: Partial<Record<'ticket' | 'third' | 'pay', number>>
  /** "2" unless given: the merchant may invoice. */
  invoiceStatus?: string
  device?: Partial<TaxDevice>
  /** The kind of device that the merchant has chosen: "1" a cloud printer, "2" a box, "0" a tax server. */
  configured?: '0' | '1' | '2'
}

/** A merchant's account stands before those of the employees. */
export const merchantAccount = (accounts: Account[], id: unknown) =>
  accounts.find(({ record }) => String(record.qdMerchantId ?? record.merchantId) === String(id))

export const platformCodeOf = ({ merchant, platform }: Account) =>
  merchant?.platformCode ?? (platform === 'own' ? '1' : '')
