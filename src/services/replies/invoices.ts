import type { Code } from '@/session/user'

/** A name as text, or as the CDATA section that it was read from. */
type Name = string | { __cdata?: string }

/** A goods line as it was issued. Prices and amounts are without tax, except `hsdj` and `hsje` of roll invoices. */
export interface StoredLine {
  /** 0 an ordinary line, 2 a discounted line, 1 the discount line that follows it. */
  fphxz?: Code
  spmc?: Name
  /** The short name of the commodity code. */
  spbmjc?: Name
  spsl?: Code
  dj?: Code
  je?: Code
  se?: Code
  sl?: Code
  hsdj?: Code
  hsje?: Code
  /** The other fields of the commodity code. */
  [field: string]: any
}

/** An invoice as the back end keeps it. An absent value, an empty text and null all mean "none". */
export interface InvoiceRecord {
  /** The serial number of the request, and the record's key. */
  fpqqlsh: string
  /** The channel: "SIMKY" a SIM-key device, "FIX" the repair of device data, "TIANJ" a retired platform. */
  id?: Code
  fplxdm: string
  fplxdmstr?: string
  /** "08" is a refined-oil invoice. */
  tspz?: string
  /** "0" a positive invoice, "1" a negative one. */
  kplx?: Code
  /** One of `STATUS`. */
  status: Code
  statusstr?: string
  errmsg?: string
  /** "1" saved first and issued later, "2" printed by the PC print assistant, "4" issued without printing. */
  is_apply?: Code

  fpdm?: string
  fphm?: string | null
  kprq?: string
  /** The time that the list of held invoices shows. */
  invoiceDate?: string
  /** The tax device that issued it. */
  jsbh?: string
  /** The phone that sent the request. */
  device_id?: string
  nsrsbh?: string
  unionMerchantId?: Code
  store_info?: { name?: string } | null
  order_no?: string
  /** "trans" a payment, "order" a take-out order. */
  order_type?: string

  /** The total with tax. */
  je: Code
  se?: Code
  /** What negative invoices may still reverse. */
  syfpje?: Code | null

  ghdwmc?: string
  /** The text "null" is none as well. */
  ghdwsbh?: string
  ghdwdzdh?: string
  ghdwyhzh?: string
  /** The buyer's mobile number or mail address. */
  sprsjh?: string

  /** Read it with `linesOf`. */
  groups?: string | StoredLine[] | StoredLine | null
  bz?: string
  kpr?: string
  skr?: string
  fhr?: string
  zflx?: Code
  zfr?: string
  /** "1" prints the lines on a separate goods list. */
  qdbz?: Code | null
  /** The invoice that this negative invoice reverses. */
  yfpdm?: string
  yfphm?: string
  /** The number of the red-letter sheet that this negative invoice was made against. */
  tzdbh?: string
  /** The serial numbers of the negative invoices against this one. */
  fsfp_ids?: string[]
  url?: string
  tqm?: string
  tqm_url?: string
  wxcard_url?: string

  /** Added by the app: the number of a red-letter information sheet. */
  xxdbh?: string
  /** Added by the app: "1" when the device has uploaded the invoice. */
  scbz?: Code
}

/** A buyer's application for an invoice, as the merchant centre lists it. */
export interface BuyerInvoiceRequest {
  seq: Code
  applyWay?: Code
  fplxdm?: string
  /** "08" refined oil. */
  tspz?: string
  ghdwmc?: string
  ghdwsbh?: string
  ghdwdzdh?: string
  ghdwyhzh?: string
  /** Net of tax, like the lines of an issued invoice. */
  goods_info?: StoredLine[]
  totalJe?: Code
  totalSe?: Code
  bz?: string
  /** The buyer's mobile number and mailbox. */
  sprsjh?: string
  spryx?: string
}

type Field =
  | 'SPMC'
  | 'SPBMJC'
  | 'ZZSSL'
  | 'HZX'
  | 'KYZT'
  | 'SM'
  | 'GJZ'
  | 'ZZSTSGL'
  | 'ZZSZCYJ'
  | 'XFSGL'
  | 'XFSZCYJ'
  | 'TJJBM'
  | 'HGJCKSPPM'
  | 'GXSJ'
  | 'BB'
  | 'QYSJ'
  | 'GDQJZSJ'

/** An entry of the national tax classification. `HZX` is "Y" for one with sub-codes and "N" for a leaf. */
export type CommodityCodeItem = { SPBM: string } & Partial<Record<Field, string>>
