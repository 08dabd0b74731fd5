/*
 * Turns invoices, orders and invoice codes into printouts, and issues SIM-key invoices through the
 * gateway before printing them. An issued ticket stays in waiting until a print succeeds, so
 * printSimkeyInvoice without an invoice can repeat a failed print without issuing again.
 */
import type { Inside } from '../plugin.ts'
import type { Printout } from '../printer.ts'
import { post } from './post.ts'

type Param = Record<string, any>

const TERMINALS_WITH_PRINTER = ['N910', 'K9', 'WPOS-3', 'WISENET5']

const invoiceTicket = (title: string, { fpdm, fphm, je, tqm_url }: Param): Printout => ({
  title,
  lines: [`发票代码 ${fpdm}`, `发票号码 ${fphm}`, `价税合计 ${je}`],
  code: tqm_url,
})

/** The native actions that print, and the SIM-key device that issues before it prints. */
export function printing({ printer, model }: Inside) {
  // Tells the printer whether this model is one of the terminals with a built-in printer.
  const print = (printout: Printout) => printer.print(printout, TERMINALS_WITH_PRINTER.includes(model))
  /** The SIM-key invoice that is issued and not printed yet. */
  let waiting: Printout | undefined

  function printWaiting() {
    if (!waiting) return { result: 'failed', msg: '没有待打印的发票' }
    const reply = print(waiting)
    // A failed print keeps the ticket for another try.
    if (reply.result === 'success') waiting = undefined
    return reply
  }

  async function issue(title: string, je: string, param: Param) {
    const { code, errmsg, invoice } = await post(param.INVOCE_ADD_URL, { ...param, je })
    if (code !== 0) return { result: 'failed', msg: errmsg }
    // Stored before printing, and replaces a ticket that still waits. A refused issue returns
    // earlier and leaves that one alone.
    waiting = invoiceTicket(title, invoice)
    return printWaiting()
  }

  return {
    switchSimkeyInvoice: (param: Param) => issue('SIM-key 发票', Number(param.paymoney).toFixed(2), param),
    // The amount is negated: a je of 35 is sent as '-35.00', which overrides the je in param.
    switchRedSimkeyInvoice: (param: Param) => issue('SIM-key 负数发票', (-param.je).toFixed(2), param),
    // An invoice that is passed in is printed directly and leaves waiting untouched.
    printSimkeyInvoice: (invoice?: Param) => (invoice ? print(invoiceTicket('SIM-key 发票', invoice)) : printWaiting()),
    printOrderDetail: ({ result }: Param) =>
      print({
        title: `${result.ordersourcestr} ${result.unionOrderId}`,
        lines: [
          ...result.goods.map(([name, num, price]: string[]) => `${name}  ×${num}  ${price}`),
          `共 ${result.totalNumber} 项，合计 ${result.paidAmount}`,
          `${result.receiverContacts} ${result.receiverPhone}`,
          result.receiverAddress,
        ].filter(Boolean),
      }),
    // A line with a name alone loses its trailing blanks through trim, and an empty shbz drops
    // out.
    printCodeInvoice: ({ vuvu, group = [], totalPrice, getkpjzsj, shbz, CodeUrl }: Param) =>
      print({
        title: `${vuvu} 自助开票`,
        lines: [
          ...group.map(({ spmc, dj, spsl, je }: Param) => [spmc, dj, spsl, je].join('  ').trim()),
          `合计 ${totalPrice}`,
          `开票截止 ${getkpjzsj}`,
          shbz,
        ].filter(Boolean),
        code: CodeUrl,
      }),
  }
}
