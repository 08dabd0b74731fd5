import { hasStatus, STATUS } from '@/invoice/stored/invoiceRecord'
import { askInvoiceConfirm, showInvoiceNotice } from '@/invoice/stored/notices'
import { returnCode } from '@/invoiceGateway/returnCode'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { isSheetInvoice } from '../print/sheets'

// What the user is told or offered when an invoice has been issued.

export const numberAndCode = ({ fphm, fpdm }: InvoiceRecord) => `发票号码为${fphm ?? ''},发票代码为${fpdm ?? ''}`

/** A sheet invoice that nothing has tried to print yet. */
export const waitsForPrinting = (fplxdm: unknown, record: InvoiceRecord) =>
  isSheetInvoice(fplxdm) && hasStatus(record, STATUS.issued)

export async function offerAction(question: string, act: () => unknown): Promise<void> {
  if (await askInvoiceConfirm(question)) await act()
}

export const offerPrint = (record: InvoiceRecord, print: () => unknown) =>
  offerAction(`是否打印${numberAndCode(record)}的发票`, print)

export const offerCard = (showCode: () => unknown) => offerAction('开票成功，是否扫码保存电子发票至微信卡包', showCode)

export const showIssuedNotice = () => void showInvoiceNotice(returnCode.getMsg('060006'))
