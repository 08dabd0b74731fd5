/*
 * Puts up to two questions to the user before an invoice is sent: one on the reduced levy rate,
 * one on an exceeded limit. Both functions ask the back end first and open a dialog only if its
 * answer calls for one; a check that doesn't apply resolves with true without a request.
 * queryLimit also records the user's consent on the request, so it needs the same object that is
 * sent later.
 */
import { askInvoiceConfirm, wasAnswered } from '@/invoice/stored/notices'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { invoiceQuota } from '@/merchant/quota'
import { is3to1 } from '@/merchant/reducedRate'
import { ask } from '@/services/ask'
import { storedOrgid } from '@/services/backend/backendQuery'
import { MerchantService } from '@/services/MerchantService'
import { is, isMerchant, isOwnPlatform, user, type Code } from '@/session/user'
import type { IssueRequest } from './issueRequest'

// The checks before an invoice is sent. Each resolves with whether to continue.

const TAX_REDUCTION =
  '按照国务院部署，财政部和税务总局联合发布《关于支持个体工商户复工复业增值税政策的公告》，自2020年3月1日至12月31日，' +
  '除湖北省外，其他省、自治区、直辖市的增值税小规模纳税人，适用3%征收率的应税销售收入，减按1%征收率征收增值税。' +
  '请您准确选择适用征收率开具增值税发票。'

const OVER_MONTH = '20003'
const OVER_QUARTER = '20004'

/** Shows the notice of the reduced levy rate where it applies. */
export async function queryTaxReduction(loading: string): Promise<boolean> {
  const origin = isOwnPlatform() ? user().merchant_info?.city : storedOrgid()
  if (!is3to1() || !origin) return true
  const answer = await ask(MerchantService.queryTaxReduction({ type: '1', origin }), { loading })
  return answer.outcome === 'done' ? askInvoiceConfirm(TAX_REDUCTION) : wasAnswered(answer)
}

/** Asks the merchant to agree to an invoice over a limit. The back end checks an employee's invoice itself. */
export async function queryLimit(request: IssueRequest, isCodeInvoice: boolean, loading: string): Promise<boolean> {
  if (!isMerchant()) return true
  const { unionMerchantId, fplxdm, je } = request
  const answer = await askBackEnd(InvoiceService.queryLimit, { unionMerchantId, fplxdm, je }, { loading })
  // Only a refusal with code 20003 or 20004 leads to the question. Success, other refusals and
  // failures are left to wasAnswered.
  if (answer.outcome !== 'refused' || !is(answer.reply.code, OVER_MONTH, OVER_QUARTER)) return wasAnswered(answer)
  if (!(await askInvoiceConfirm(limitQuestion(answer.reply.code, isCodeInvoice)))) return false
  // Written on the caller's object, and only after consent, so the later sending carries it.
  request.checkQuato = 0
  return true
}

function limitQuestion(code: Code | undefined, isCodeInvoice: boolean): string {
  if (isCodeInvoice) return '已超出本周期的开票限额，请联系商家或下个月再开具发票。'
  const { sum_invoice_quota: month, season_invoice_quota: quarter } = invoiceQuota()
  // Code 20003 selects the monthly text, otherwise the quarterly one is used. With a monthly quota
  // of 50000 it reads '月开票限额(50000元/月)'; a missing quota leaves the amount blank.
  const limit = is(code, OVER_MONTH) ? `月开票限额(${month ?? ''}元/月)` : `季开票限额(${quarter ?? ''}元/季度)`
  return `已超出该商户配置的发票${limit}，请确认是否开票?`
}
