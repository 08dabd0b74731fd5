import { LocalStore } from '@/platform/LocalStore'
import { getMerchantId } from '@/session/user'

/** The names that invoices carry, and the mailboxes of two cloud printers. Kept on the phone, for each merchant. */
export interface InvoiceIssuerInfo {
  /** The issuer. */
  kpr: string
  /** The reviewer. */
  fhr: string
  /** The payee. */
  skr: string
  yingmeiMail: string
  deshiyunMail: string
}

const ADMINISTRATOR = '管理员'
const key = () => `Invoice_Info_Con${getMerchantId()}` as const

/** The record as it is stored: empty until the merchant has saved one. */
export const storedIssuerInfo = () => LocalStore.getObject<InvoiceIssuerInfo>(key())

export const storeIssuerInfo = (info: InvoiceIssuerInfo) => LocalStore.setObject(key(), info)

/** The stored record with "管理员" for absent names and empty texts for absent mailboxes. An empty name stays empty. */
export function issuerInfo(): InvoiceIssuerInfo {
  const stored = storedIssuerInfo()
  return {
    ...stored,
    kpr: stored.kpr ?? ADMINISTRATOR,
    fhr: stored.fhr ?? ADMINISTRATOR,
    skr: stored.skr ?? ADMINISTRATOR,
    yingmeiMail: stored.yingmeiMail ?? '',
    deshiyunMail: stored.deshiyunMail ?? '',
  }
}

/** The names for a new invoice, which can't go without an issuer. `kpr` also names who voids an invoice. */
export function issuerNames(): Pick<InvoiceIssuerInfo, 'kpr' | 'fhr' | 'skr'> {
  const { kpr, fhr, skr } = issuerInfo()
  return { kpr: kpr || ADMINISTRATOR, fhr, skr }
}
