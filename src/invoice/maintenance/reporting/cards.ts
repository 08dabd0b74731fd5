import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isVaziPlat } from '@/session/user'
import { formDate } from '@/ui/dates'
import type { Fact } from '@/ui/Facts.vue'
import type { MonitoringData } from './monitoringData'

/** One invoice type on the reporting screen, and what can be done with it next. */
export interface ReportCard {
  data: MonitoringData
  next?: 'report' | 'writeBack'
}

/** The types that have a card, in its order. */
export const CARD_TYPES = [INVOICE_TYPE.roll, INVOICE_TYPE.electronic, INVOICE_TYPE.special, INVOICE_TYPE.ordinary]

export function monitoringFacts({ fplxdm, kpjzsj, bsqsrq, bszzrq, zxbsrq, scjzrq }: MonitoringData): (Fact | false)[] {
  const date = (label: string, value?: string) => ({ label, value: value && formDate(value), missing: '' })
  return [
    { label: '发票类型', value: `${invoiceDictionary.fplxdmMapNameByType(fplxdm)}(${fplxdm})` },
    { ...date('开票截止日期', kpjzsj), strong: true },
    date('数据报送起始日期', bsqsrq),
    !isVaziPlat() && date('数据报送终止日期', bszzrq),
    date('最新报税日期', zxbsrq),
    !isVaziPlat() && { label: '上传截止日期', value: scjzrq && `${scjzrq}号`, missing: '' },
  ]
}
