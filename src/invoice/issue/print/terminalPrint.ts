/*
 * Prints an invoice on a computer that runs the merchant's print assistant. showPCPrint fetches
 * the terminals and opens a list with a `print` function. A call of that function reads the
 * complete invoice with queryInvoiceDZ and passes it on to the back end through invoiceZNPrint. A
 * step runs only if the one before ended as 'done'. `from` is handed through all of them, since it
 * selects the log titles and the way the invoice is looked up.
 */
import { linesOf } from '@/invoice/stored/invoiceRecord'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { returnCode } from '@/invoiceGateway/returnCode'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { asList } from '@/services/backend/asList'
import { CommonTools } from '@/services/CommonTools'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { partnerMerchantId } from '@/session/user'
import { askWith, NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { printLog } from './printOrigin'
import { isSheetInvoice, LINES_PER_SHEET } from './sheets'
import TerminalList from './templates/xiulianzhushou.vue'

/** A computer on which the merchant's print assistant is signed in. */
export interface PrintTerminal {
  /** Has the form of a device number. */
  jsbh: string
  /**
   * The name to display, joined with the code of the terminal, as in "Desk--7".
   */
  name: string
}

/** "0" the invoice, "1" its goods list. */
export type PrintType = '0' | '1'

type From = 'confirmation' | 'detail'

const PRINT_TERMINAL = '9'

const LOG_TITLES = {
  confirmation: { terminals: '打印控件获取失败', face: '发票信息查询失败', print: '打印数据发送失败' },
  detail: { terminals: '补打发票打印控件获取失败', face: '发送发票打印数据查询失败', print: '发送发票打印数据失败' },
}

/** Lists the print terminals, and sends the invoice to the one that the user chooses. */
export const showPCPrint = once(async (record: InvoiceRecord, from: From) => {
  const answer = await queryTerminalmanage(from)
  if (answer.outcome !== 'done') return
  const hasList = isSheetInvoice(record.fplxdm) && linesOf(record).length > LINES_PER_SHEET
  // Binds the record and the screen, so that the list has to supply only the terminal and the
  // type. It is created anew each time the list opens.
  const print = once((terminal: PrintTerminal, type: PrintType) => sendPrintData(terminal, record, type, from))
  // Not awaited: showPCPrint ends once the list is requested, not when the user closes it.
  void askWith(TerminalList, { terminals: answer.reply, hasList, print }, { personal: true })
})

function queryTerminalmanage(from: From) {
  const merchantid = partnerMerchantId()
  return askDevice(requestXml.terminalmanageZxml({ type: 4, searchtype: 1, searchid: merchantid, merchantid }), {
    route: 'accountPassby',
    within: 'output',
    loading: '打印控件获取中...',
    alert: NOTICE,
    log: { ...printLog(from, LOG_TITLES[from].terminals), sentAs: 'terminalmanageXml' },
    // Keeps only the entries whose device type is PRINT_TERMINAL. An entry with nsrsbh "A1", kpddm
    // "7" and kpdmc "Desk" becomes the device number "A1~~7" and the name "Desk--7".
    read: ({ list }) =>
      asList(list?.group)
        .filter(({ devicetype }) => textOf(devicetype) === PRINT_TERMINAL)
        .map(({ nsrsbh, kpddm, kpdmc }): PrintTerminal => ({
          jsbh: `${textOf(nsrsbh)}~~${textOf(kpddm)}`,
          name: `${textOf(kpdmc)}--${textOf(kpddm)}`,
        })),
  })
}

async function sendPrintData({ jsbh }: PrintTerminal, record: InvoiceRecord, dylx: PrintType, from: From) {
  const face = await queryInvoiceDZ(record, from)
  const { fplxdm, fpqqlsh } = record
  // The order of the spread matters: type and serial number of the record replace those in the
  // reply, and `jsbh` becomes the chosen terminal, not the tax device that the invoice was read
  // from.
  if (face.outcome === 'done') await invoiceZNPrint({ ...face.reply, fplxdm, fpqqlsh, jsbh, dylx }, from)
}

/** Reads the complete invoice from the tax device. */
function queryInvoiceDZ({ jsbh, fplxdm, fpdm, fphm, fpqqlsh }: InvoiceRecord, from: From) {
  const log = printLog(from, LOG_TITLES[from].face)
  const options = { loading: '发票信息查询中...', alert: NOTICE, read: faceIn }
  // The detail screen looks the invoice up by its code and number with `cxfs` "0", and uses the
  // stored device if the record names none.
  if (from === 'detail') {
    const byNumber = { jsbh: jsbh || storedDevice().device, fplxdm, cxfs: '0', fpdm, fphm, fpqqlsh }
    return askDevice(requestXml.FPCXDZxml(byNumber), { ...options, log: { ...log, refer: { fplxdm, fpqqlsh } } })
  }
  // The confirmation leaves code and number empty and relies on the serial number, with `cxfs`
  // "1". It takes the device from the record alone, and has its own text for a refusal.
  return askDevice(requestXml.FPCXDZxml({ jsbh, fplxdm, cxfs: '1', fpdm: '', fphm: '', fpqqlsh }), {
    ...options,
    words: { refused: returnCode.queryInvoiceDetailError },
    log: { ...log, level: returnCode.getLogLevel, sentAs: 'fpcxDZXml' },
  })
}

/**
 * An absent or purely textual `kpxx` throws, so that sendPrintData never spreads something that
 * isn't an invoice into the print data.
 */
function faceIn({ kpxx }: XmlElement): XmlElement {
  if (!kpxx || typeof kpxx !== 'object') throw new Error('No invoice in the reply')
  return kpxx
}

async function invoiceZNPrint(face: XmlElement, from: From): Promise<void> {
  const answer = await askBackEnd(InvoiceService.invoiceznprint, requestXml.getZNPrintParam(face), {
    loading: '打印数据发送中...',
    alert: NOTICE,
    // The log is a function because `sentAs` depends on the outcome: it is set only for a refusal
    // at the confirmation.
    log: ({ outcome }) => ({
      ...printLog(from, LOG_TITLES[from].print),
      sentAs: from === 'confirmation' && outcome === 'refused' ? 'invoiceznprintobj' : undefined,
    }),
  })
  if (answer.outcome === 'done') CommonTools.showPopup('打印数据发送成功')
}
