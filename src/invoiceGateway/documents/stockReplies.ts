// What the tax office and the merchant centre answer about invoice stock. Read the values with `textOf`.
import type { OptionalFields } from '@/services/backend/reply'

/** A repeated element: one record, a list, or nothing. Read `group` with `asList`. */
interface Groups<Row> {
  group?: Row | Row[]
  _count?: string
}

/** Somebody who may apply for the merchant, with the type and number of an identity document. */
export type Agent = OptionalFields<'jbrxm zjlx zjhm'>
export interface AgentsReply {
  group?: Agent | Agent[]
}

/** A kind of invoice that the merchant may apply for; `mcfpxe` is the limit of one application. */
export type ApprovedKind = OptionalFields<'fplxdm fpzldm fpzlmc mcfpxe'>
export interface BaseDataReply extends OptionalFields<'nsrsbh'> {
  pzhdxx?: Groups<ApprovedKind>
}

/** An application with its status `clzt`. The groups of `sljgmx` are the granted ranges. */
export type ApplyStatusRecord = OptionalFields<'slsj slxh slsl clxx fplxdm clzt clsj'> & {
  sljgmx?: Groups<GrantedRange>
}
export type GrantedRange = OptionalFields<'fpdm qshm zzhm fs'>
export interface StatusReply {
  slxx?: Groups<ApplyStatusRecord>
}

/** A range of invoice numbers that can be entered into the device. */
export type PurchasedGroup = OptionalFields<'fplx_dm fpdm fphm_q fphm_z fs gpzt'>
export interface PurchasesReply {
  fpxl?: Groups<PurchasedGroup>
}

/** The same as the merchant centre calls it. It may have more fields. */
export type PurchaseRecord = OptionalFields<'fplxdm fpdm qshm zzhm gpzt fpfs'>
export interface CentrePurchasesReply {
  gpxx?: Groups<PurchaseRecord>
  content?: { gpxx?: Groups<PurchaseRecord> }
}
