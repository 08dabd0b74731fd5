import type { Fields } from '../fields.ts'
import type { Account } from '../shop.ts'
import { firstGoods } from './goods.ts'

/** A range of numbered blank invoices. */
export interface Blanks {
  fplxdm: string
  fpdm: string
  next: number
  last: number
}

/** The state of one merchant's tax device and its invoice platform. */
export interface TaxDevice {
  merchantId: string
  nsrsbh: string
  nsrmc: string
  /** The merchant's ids, and whatever else the device is called by. */
  names: string[]
  skph: string
  /** 0 shares a device with others, 1 has one on the cloud platform. */
  userType: '0' | '1'
  /** The invoice types that it issues. */
  types: string[]
  terminals: Fields[]
  goods: Fields[]
  rates: string[]
  blanks: Blanks[]
  /** How much the merchant may invoice, in yuan; 0 is no limit. */
  limits: { month: number; quarter: number }
  /** Any one invoice above this amount counts as over the monthly limit. */
  limitPerInvoice?: number
  /** 1 when the reduced levy rate applies. */
  xsl: 0 | 1
  /** The type of every blank invoice that was voided. */
  spoilt: string[]
  /** The newest first. */
  invoices: Fields[]
  /** How many serial numbers were given out. */
  requests: number
  /** When each invoice that is under way will be issued. */
  underWay: Map<string, number>
  seller: { dz: string; dh: string; yh: string; zh: string }
  /** The record of the counter where buyers scan for their invoice, once it is saved. */
  counter?: Fields
  /** The invoice types of which last month is reported. */
  reported: string[]
  /** Blank invoices applied for, and those that wait to be entered. */
  applications: Fields[]
  bought: Fields[]
  sheets: Fields[]
}

export const TYPES: Record<string, string> = {
  '026': '增值税电子普票',
  '007': '增值税平推普票',
  '004': '增值税专用发票',
  '025': '增值税卷式普票',
  '028': '增值税电子专票',
}

/** The code on a merchant's blank invoices of one type; no two merchants have the same. */
const codeOf = (merchant: string, fplxdm: string) =>
  fplxdm === '004' ? `33023${merchant}1` : `0330023${merchant}${fplxdm.slice(-1)}`

/** Whose device it is: an account belongs to a merchant of one platform or the other. */
export const merchantOf = ({ record }: Account) => String(record.merchantId ?? record.qdMerchantId)

export function openDevice(account: Account): TaxDevice {
  const merchantId = merchantOf(account)
  const { nsrsbh, name: nsrmc, qdMerchantId } = account.record.merchant_info ?? account.record
  const number = merchantId.slice(-4)
  const skph = `66181130${number}`
  const blanks = (fplxdm: string, next: number, last: number) => ({ fplxdm, fpdm: codeOf(number, fplxdm), next, last })
  const { configured } = account.merchant ?? {}
  const kind = { devicetype: configured ?? '0', sblx: configured === '0' ? '1' : '0' }
  const first = { nsrsbh, nsrmc, jsbh: skph, skph, ...kind, kpddm: '01', kpdmc: '一号收银台' }
  const types = account.merchant?.device?.types ?? ['026', '007', '004', '025']
  return {
    merchantId,
    nsrsbh,
    nsrmc,
    names: [merchantId, qdMerchantId, nsrsbh, skph, account.phone].filter(Boolean).map(String),
    skph,
    userType: '1',
    types,
    // The platform lists the device twice, as it sometimes does, and a computer that only prints.
    terminals: [
      { ...first, fplxdm: types.join(',') },
      { ...first, fplxdm: types.join(',') },
      { ...first, jsbh: '', skph: '', fplxdm: '', devicetype: '9', kpddm: '09', kpdmc: '收银台电脑' },
    ],
    goods: firstGoods(),
    rates: ['0.13', '0.09', '0.06', '0.03', '0.01', '0'],
    blanks: [
      blanks('026', 80150231, 80150300),
      blanks('007', 10387716, 10387740),
      blanks('004', 6120451, 6120475),
      blanks('025', 21904802, 21904900),
      blanks('028', 4021177, 4021200),
    ],
    limits: { month: 100_000, quarter: 300_000 },
    xsl: 0,
    spoilt: [],
    invoices: [],
    requests: 0,
    underWay: new Map(),
    seller: {
      dz: '宁波市海曙区灵桥路 8 号 ',
      dh: '0574-87000001',
      yh: '工商银行宁波灵桥支行 ',
      zh: '3901110009200012345',
    },
    reported: [],
    applications: [],
    bought: [
      { fplx_dm: '026', fpdm: codeOf(number, '026'), fphm_q: '80150301', fphm_z: '80150325', fs: '25', gpzt: '0' },
      { fplx_dm: '007', fpdm: codeOf(number, '007'), fphm_q: '10387691', fphm_z: '10387715', fs: '25', gpzt: '2' },
    ],
    sheets: [],
    ...account.merchant?.device,
  }
}
