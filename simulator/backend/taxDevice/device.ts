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

/** What one merchant's tax device knows, and the platform that stands before it. */
export interface TaxDevice {
  nsrsbh: string
  nsrmc: string
  /** The merchant's ids, and whatever else the device is called by. */
  names: string[]
  skph: string
  /** 0 shares a device with others, 1 has one on the cloud platform. */
  userType: '0' | '1'
  /** The last code that went out to reset a password. */
  smsCode?: string
  terminals: Fields[]
  goods: Fields[]
  rates: string[]
  blanks: Blanks[]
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

const firstBlanks = (): Blanks[] => [
  { fplxdm: '026', fpdm: '033002300111', next: 80150231, last: 80150300 },
  { fplxdm: '007', fpdm: '033002300104', next: 10387716, last: 10387740 },
  { fplxdm: '004', fpdm: '3302233130', next: 6120451, last: 6120475 },
  { fplxdm: '025', fpdm: '033002300107', next: 21904802, last: 21904900 },
  { fplxdm: '028', fpdm: '033002300113', next: 4021177, last: 4021200 },
]

export function openDevice({ platform, phone, record }: Account): TaxDevice {
  const merchant = platform === 'own' ? record.merchant_info : record
  const { nsrsbh, name: nsrmc } = merchant
  const ids = [merchant.merchantid, merchant.qdMerchantId].filter(Boolean).map(String)
  const skph = `66181130${ids[0]!.slice(-4)}`
  const server = { nsrsbh, nsrmc, jsbh: skph, skph, sblx: '0', devicetype: '0', kpddm: '01', kpdmc: '一号收银台' }
  return {
    nsrsbh,
    nsrmc,
    names: [nsrsbh, skph, phone, ...ids],
    skph,
    userType: '1',
    // The platform lists the server twice, as it sometimes does, and a computer that only prints.
    terminals: [
      { ...server, fplxdm: '026,007,004,025' },
      { ...server, fplxdm: '026,007,004,025' },
      { ...server, jsbh: '', skph: '', fplxdm: '', devicetype: '9', kpddm: '09', kpdmc: '收银台电脑' },
    ],
    goods: firstGoods(),
    rates: ['0.13', '0.09', '0.06', '0.03', '0.01', '0'],
    blanks: firstBlanks(),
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
      { fplx_dm: '026', fpdm: '033002300111', fphm_q: '80150301', fphm_z: '80150325', fs: '25', gpzt: '0' },
      { fplx_dm: '007', fpdm: '033002300104', fphm_q: '10387691', fphm_z: '10387715', fs: '25', gpzt: '2' },
    ],
    sheets: [],
  }
}
