import type { Inside } from '../phone.ts'
import type { Printout } from '../printer.ts'

type Param = Record<string, any>

const TERMINALS_WITH_PRINTER = ['N910', 'K9', 'WPOS-3', 'WISENET5']

const invoiceTicket = (title: string, { fpdm, fphm, je, tqm_url }: Param): Printout => ({
  title,
  lines: [`发票代码 ${fpdm}`, `发票号码 ${fphm}`, `价税合计 ${je}`],
  code: tqm_url,
})

/** The native actions that print, and the SIM-key device that issues before it prints. */
export function printing({ printer, model }: Inside) {
  const print = (printout: Printout) => printer.print(printout, TERMINALS_WITH_PRINTER.includes(model))
  /** The SIM-key invoice that is issued and not printed yet. */
  let waiting: Printout | undefined
  let lastNumber = 50_000_000

  function printWaiting() {
    if (!waiting) return { result: 'failed', msg: '没有待打印的发票' }
    const reply = print(waiting)
    if (reply.result === 'success') waiting = undefined
    return reply
  }

  function issue(title: string, je: string) {
    waiting = invoiceTicket(title, { fpdm: '033002300411', fphm: String(++lastNumber), je })
    return printWaiting()
  }

  return {
    switchSimkeyInvoice: ({ paymoney }: Param) => issue('SIM-key 发票', Number(paymoney).toFixed(2)),
    switchRedSimkeyInvoice: ({ je }: Param) => issue('SIM-key 负数发票', (-je).toFixed(2)),
    printSimkeyInvoice: (invoice?: Param) => (invoice ? print(invoiceTicket('SIM-key 发票', invoice)) : printWaiting()),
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
