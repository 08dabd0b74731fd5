/*
 * Holds the counter's record as flat strings and the rules around it: which invoice types and
 * rates are offered, what must be filled in before saving, and the link made from the saved code.
 */
import type { GoodsRecord } from '@/invoice/config/goods/goods'
import { usableRates, ZERO_RATE } from '@/invoice/config/goods/rates'
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { SERVER_ENV } from '@/platform/configuration'
import type { Rule } from '@/ui/forms/formRules'
import { textOf } from '@/ui/text'

/**
 * This list gives both the record's type and the fields that readCounter copies, so a field added
 * here reaches both.
 */
const FIELDS = [
  'fplxdm',
  'nsrsbh',
  'spbm',
  'spmc',
  'spsl',
  'sksbbh',
  'kpzddm',
  'xhdwdzdh',
  'xhdwyhzh',
  'czsj',
  'byzd1',
  'byzd2',
  'byzd3',
  'byzd4',
  'byzd5',
  'qykpm',
] as const

/** What the scan-to-invoice counter of one tax device invoices. `byzd1` is the issuer, `qykpm` the code in its link. */
export type CounterEnterpriseRecord = Record<(typeof FIELDS)[number], string>

const NO_GOODS = '请选择商品编码'

/** Every field as plain text, empty where the body has none. */
export const readCounter = (body: XmlElement): CounterEnterpriseRecord =>
  Object.assign({}, ...FIELDS.map((name) => ({ [name]: textOf(body[name]) })))

/**
 * NO_GOODS stands in spbm as a prompt, and counterRules refuses it, so goods must be chosen before
 * a new record passes.
 */
export const newCounter = (device: XmlElement, fplxdm?: string) =>
  readCounter({ ...device, fplxdm, spbm: NO_GOODS, spsl: '0' })

export const offeredTypes = (fplxes: string[], isNewPlatform: boolean) =>
  isNewPlatform
    ? [INVOICE_TYPE.electronic, INVOICE_TYPE.ordinary, INVOICE_TYPE.special]
    : fplxes.filter((type) => ![INVOICE_TYPE.roll, '005', '006'].includes(type))

export const linkOf = (qykpm: string) => `${SERVER_ENV.get('SCANKP')}?qykpm=${encodeURIComponent(qykpm)}`

/** The rates that a stored record may be changed to. */
export const ratesOfRecord = (spsl: string) =>
  Number(spsl) === 0.03 ? [spsl, '0.01'] : Number(spsl) === 0.01 ? [spsl, '0.03'] : [spsl]

/**
 * Rates of 0.03 and 0.13 become 0.03, 0.13 and 0.01; a list that already has 0.01 stays as it is.
 */
export function ratesOfGoods({ kysl }: GoodsRecord): string[] {
  const rates = usableRates(kysl)
  return rates.includes('0.03') && !rates.includes('0.01') ? [...rates, '0.01'] : rates
}

/**
 * With isReduced, '0.03' becomes '0.01'. Any spelling of zero, such as '0.00', becomes ZERO_RATE,
 * and '0.13' passes unchanged.
 */
export const rateOfGoods = ({ sl }: GoodsRecord, isReduced: boolean) =>
  isReduced && Number(sl) === 0.03 ? '0.01' : Number(sl) === 0 ? ZERO_RATE : sl

export const counterRules = ({ fplxdm, spbm, xhdwdzdh, byzd1 }: CounterEnterpriseRecord): Rule[] => [
  [fplxdm, '请选择发票类型'],
  [spbm && spbm !== NO_GOODS, NO_GOODS],
  [xhdwdzdh.trim(), '请输入地址电话'],
  [byzd1.trim(), '请输入开票人'],
]
