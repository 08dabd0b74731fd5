/*
 * Prepares a buyer's application for the list and for invoicing, and lays it out as labelled rows.
 * `toBuyerApplication` settles the type, contact and buyer's name once, so `applicationFacts` and
 * the entry form work from the same values.
 */
import { shortBuyer } from '@/invoice/stored/shownRecord'
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { REFINED_OIL } from '@/invoiceGateway/invoiceTypes'
import type { BuyerInvoiceRequest } from '@/services/replies/invoices'
import type { Fact } from '@/ui/Facts.vue'

/** The same, ready to show and to invoice. The type is empty where the merchant can't issue it. */
export type BuyerApplication = BuyerInvoiceRequest & { fplxdm: string; fplxdmStr: string; sprsjh: string }

const WAYS: Record<string, string> = {
  1: 'Excel',
  2: 'Brevix',
  3: '极速开票',
  4: '自助开票',
  5: '接口上传',
  6: 'API拉取',
  7: '极速电子发票',
}

export function toBuyerApplication(request: BuyerInvoiceRequest): BuyerApplication {
  const { fplxdm = '', ghdwmc, sprsjh, spryx } = request
  // A type missing from the dictionary gives an empty name, which empties the code below as well.
  // The two are thus filled or empty together.
  const fplxdmStr = invoiceDictionary.fplxDic('A')[fplxdm] ?? ''
  return {
    ...request,
    fplxdm: fplxdmStr && fplxdm,
    fplxdmStr,
    sprsjh: sprsjh || spryx || '',
    ...(ghdwmc === '' && { ghdwmc: '个人' }),
  }
}

/**
 * Unknown ways and types show as dashes: an `applyWay` of 3 gives "极速开票", 9 gives "---", and
 * refined oil without a type name gives "成品油---".
 */
export const applicationFacts = (it: BuyerApplication): Fact[] =>
  [
    { label: '申请方式', value: WAYS[String(it.applyWay)] ?? '---' },
    { label: '发票类型', value: (it.tspz === REFINED_OIL ? '成品油' : '') + (it.fplxdmStr || '---') },
    { label: '购方名称', value: it.ghdwmc && shortBuyer(it) },
    { label: '购方税号', value: it.ghdwsbh },
    { label: '合计税额', value: it.totalSe },
    { label: '合计金额', value: it.totalJe, strong: true },
    { label: '手机号或邮箱', value: it.sprsjh },
  ].map((fact) => Object.assign(fact, { missing: '' }))
