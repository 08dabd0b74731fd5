import type { Code } from '@/session/user'
import type { OptionalFields, RequestFields } from '../backend/reply'
import type { InvoiceRecord } from './invoices'

/** The copy of an application for invoice stock that the tax office has accepted. */
export type ApplicationCopy = RequestFields<'jsbh fplxdm fpzldm slsj jbrxm zjlx zjhm slfs slsl slsm'> &
  RequestFields<'sjrxm sjrdz yddh gddh yb bz slxh token unionMerchantId'>

/** An invoice that was applied for through the tax office. */
export interface TaxOfficeRecord extends Pick<InvoiceRecord, 'fpqqlsh' | 'invoiceDate' | 'status' | 'errmsg'> {
  /** The address of the attached photo; empty when there is none. */
  invoiceImg?: string
  delivery?: OptionalFields<'status fee receiverContacts receiverPhone address'> | null
}

export interface PayAgreementReply {
  /** The collecting institutions. */
  orgList: { value: Code; text: string }[]
  /** Has no `status` when there never was an agreement. */
  userinfo: OptionalFields<'status orgid account userId protocolNo mchntSsn cardno mobileNo idcard autoCharge'> | null
}

/** Without an `action` it opens the agreement. */
export type PayAgreementRequest =
  | (RequestFields<'mid userid isLedro account xyh lsh cardno mobile_no idcard smscode autoCharge orgId'> & {
      action?: 'sendsms'
    })
  | { userid: string; status: 0; action: 'close' }
  | { userid: string; auto_charge: 0 | 1; action: 'edit' }

export type FeePayment = OptionalFields<'transactionId account bankCard orderTime amt status'> & {
  orgnization?: OptionalFields<'name'> | null
}
