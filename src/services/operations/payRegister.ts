// The requests and replies of a registration with a payment gateway.
import type { Code } from '@/session/user'
import type { Fields, RequestFields } from '../backend/reply'

export interface RegisterPicture {
  /** The stored file's name without its extension. */
  imageId: string
  /** Its address. */
  imageRoute: string
  imageExtension: string
}

/** The kind of payment that a settlement record covers: WeChat, Alipay, debit card, credit card. */
export type ApiCode = '0005' | '0007' | '0010' | '0011'

/** Two captions and the id of the third level. `fisrtCategory` is the back end's spelling. */
export interface SavedCategory {
  fisrtCategory?: string
  secondCategory?: string
  code?: Code
}

export type PayRegisterSettlement = Fields & { apiCode?: ApiCode; categoryinfo?: SavedCategory | null }

export interface PayRegisterDetail {
  bankStatus: { bankGateWay: Code; status: Code; statusName: string }[]
  merchant: Fields & { outMerchantId?: string }
  settlements: PayRegisterSettlement[]
  images: (RegisterPicture & { imageType: string })[]
}

/** Captions by id. */
type DataOption = Record<string, string>

export type SchemaPart = Record<
  string,
  { title?: string; type?: string; required?: boolean | string; unit?: string; dataOption?: DataOption } | null
>

export interface GateWayFieldSchema {
  basic: SchemaPart
  settlementinfo: Partial<Record<'wx' | 'zfb' | 'yl_credit' | 'yl_debit', SchemaPart>>
  images: SchemaPart
}

export interface LookupReply {
  data: DataOption
  /** Of a code translation. */
  areaCode: Code
}

export type Applicant = RequestFields<'marketingId gateWay unionMerchantId'>

export type SettlementRequest = Applicant & { data: Partial<Record<ApiCode, Fields>>; terminalType: 1 }

export interface UploadReply {
  type: string
  /** The stored file's name. */
  path: string
  imgUrl: string
}
