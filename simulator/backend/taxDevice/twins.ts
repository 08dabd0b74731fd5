/*
 * Maps JSON requests onto the documents that ask answers, and reshapes the results. Most addresses
 * go through twin, which turns returncode '0' into code 0 with the fields that reply picks, and
 * other codes into code 1 with the message. The goods list and the bought invoices have answers of
 * their own, because the first accepts one refusal as success and the second passes the document's
 * own fields on.
 */
import type { Fields } from '../fields.ts'
import type { Answer } from '../subject.ts'
import type { Ask } from './ask.ts'
import { NO_GOODS } from './goods.ts'

/** The JSON search has a terminal's code where the others have its name, and the type codes run together. */
const together = (terminals: Fields[]) =>
  terminals.map(({ kpddm, ...it }) => ({ ...it, kpdmc: kpddm, fplxdm: it.fplxdm.replace(/,/g, '') }))

/** The merchant centre's names for blank invoices that were bought and are to be entered. */
const boughtInvoices =
  (ask: Ask): Answer =>
  ({ id, groups, ...asked }) => {
    // One address serves two purposes: this id enters an invoice range, other ids list the ranges
    // that were bought.
    if (id === 'WLGPLR') {
      // groups needs at least one entry; further ones are ignored.
      const { fpdm, qshm } = groups[0]
      return ask('FPWSGPLR', { ...asked, fpxl: { group: { fpdm, fphm_q: qshm } } })
    }
    const { fpxl, ...answer } = ask('FPLGXXTBCX', asked)
    // An answer without fpxl gives an empty list. The type is filtered here, after the answer has
    // come back.
    const group = (fpxl?.group ?? [])
      .filter((it: Fields) => it.fplx_dm === asked.fplxdm)
      .map(({ fplx_dm, fpdm, fphm_q, fphm_z, fs, gpzt }: Fields) => {
        return { fplxdm: fplx_dm, fpdm, qshm: fphm_q, zzhm: fphm_z, fpfs: fs, gpzt }
      })
    // The list moves from fpxl to content.gpxx, while returncode and the other fields stay as they
    // were.
    return { ...answer, content: { gpxx: { group } } }
  }

/** The JSON forms of the device requests, used by newer platforms. */
export function twins(ask: Ask): Record<string, Answer> {
  // Without a reply function, success is a bare code 0, which suits requests that just change
  // something.
  const twin =
    (kind: string, reply: (body: Fields) => Fields = () => ({})): Answer =>
    (asked) => {
      const body = ask(kind, asked)
      const { returncode, returnmsg } = body
      // returncode is text, so a number 0 would count as a refusal. The message goes out under
      // both names, errmsg and errormsg.
      return returncode === '0' ? { code: 0, ...reply(body) } : { code: 1, errmsg: returnmsg, errormsg: returnmsg }
    }

  // Several addresses can share a document: four ask TERMINALMANAGE and differ in where they put
  // the list. The two for SJCB and JKHC carry their success message in errormsg, beside code 0.
  return {
    '/api/invoice/spbm': (asked) => {
      const { returncode, returnmsg, spbm } = ask('SPBM', asked)
      // Where a device without goods refuses, the JSON merely has no list.
      return returncode === '0' || returnmsg === NO_GOODS
        ? { code: 0, spbm: spbm?.group }
        : { code: 1, errmsg: returnmsg }
    },
    '/api/invoice/spbmsz': twin('SPBMSZ'),
    '/api/invoice/spbmsc': twin('SPBMSC'),
    '/api/invoice/spbmmrz': twin('SPBMMRZ'),

    '/api/invoice/terminalmanage': twin('TERMINALMANAGE', ({ list }) => ({ data: list.group })),
    '/api/invoice/terminal/search': twin('TERMINALMANAGE', ({ list }) => ({ list: together(list.group) })),
    '/api/bizApp/terminals': twin('TERMINALMANAGE', ({ list }) => ({ terminals: list.group })),
    '/api/posPlat/merchant/posdevics': twin('TERMINALMANAGE', ({ list }) => ({ result: { list: list.group } })),
    '/api/posPlat/queryDeviceInfo': twin('SKPXXCX', (data) => ({ data })),

    '/api/vovudOru/invoiceCenterBusiness': boughtInvoices(ask),

    '/api/invoice/dqfpcx': twin('DQFPXX'),
    '/api/invoice/dqfpxx': twin('DQFPXX', ({ dqfpdm, dqfphm }) => ({ dqfpdm, dqfphm })),
    '/api/invoice/sqslcx': twin('SQSLCX'),
    '/api/invoice/qyxxcx': twin('QYXXCX', (qyxx) => ({ qyxx })),
    '/api/invoice/qyxxsz': twin('QYXXSZ'),
    '/api/invoice/sqylj': twin('SQYLJ', ({ auth_url }) => ({ auth_url })),

    '/api/invoice/tjxxcx': twin('TJXXCX', ({ tjxx }) => ({ data: { 0: tjxx.group } })),
    '/api/invoice/hqscbzyqbz': twin('HQSCBZYQBZ', ({ returndata }) => ({ returndata })),
    '/api/invoice/jksjcx': twin('JKSJCX', ({ kpjzsj, ...data }) => ({ returndata: { ...data, kpjzrq: kpjzsj } })),
    '/api/microsrv/invoice/chaobao': twin('SJCB', ({ returnmsg }) => ({ errormsg: returnmsg })),
    '/api/microsrv/invoice/fanxie': twin('JKHC', ({ returnmsg }) => ({ errormsg: returnmsg })),
  }
}
