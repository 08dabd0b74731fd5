/*
 * Turns the application record handed over by the list into labelled facts and rows of granted
 * ranges, without asking the device again.
 */
import type { ApplyStatusRecord, GrantedRange } from '@/invoiceGateway/documents/stockReplies'
import { asList } from '@/services/backend/asList'
import { factsOf } from '@/ui/factRows'
import { textOf } from '@/ui/text'
import { STATUS_NAMES } from '../applicationStatus'
import { typeName } from '../shared'

export function applicationInvoiceDetailCtrl({ item = {} }: { item?: ApplyStatusRecord }) {
  // A `clzt` of '1' reads '申领成功'; a code that `STATUS_NAMES` lacks is shown as it came.
  return {
    facts: factsOf({
      '发票类型：': typeName(item.fplxdm),
      '申领序号：': item.slxh,
      '申领数量：': item.slsl,
      '申领时间：': item.slsj,
      '处理状态：': STATUS_NAMES.get(textOf(item.clzt)) ?? item.clzt,
      '处理时间：': item.clsj,
    }),
    ranges: asList<GrantedRange>(item.sljgmx?.group).map(({ fpdm, qshm, zzhm, fs }) =>
      [fpdm, qshm, zzhm, fs].map(textOf),
    ),
  }
}
