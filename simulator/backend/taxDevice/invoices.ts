/*
 * Answers the document kinds that look up issued invoices, and keeps the red-letter sheets. The
 * lookups go through the issuing code, which first completes pending invoices whose delay is over,
 * so even a query can change the device. Sheets are appended to the device's own list and later
 * selected from it by date.
 */
import type { Fields } from '../fields.ts'
import { day } from './dates.ts'
import { refuse, type Documents } from './documents.ts'
import { findInvoice, invoicesOf, isElectronic } from './issuing.ts'
import { joined } from './terminals.ts'

const notFound = refuse('09D106:没有找到指定的数据', '09D106')
const notReady = refuse('电子发票尚未生成，请稍后重试')

/** Issued invoices, and the red-letter sheets that reverse them. */
export const invoiceDocuments: Documents = {
  FPCX(device, { cxtj }) {
    const invoice = findInvoice(device, { fpqqlsh: cxtj })
    if (!invoice) return notFound
    return { returndata: { kpxx: { fpdm: invoice.fpdm, fphm: invoice.fphm ?? '', url: invoice.url } } }
  },
  GETFPCX(device, { serialNo, fpdm, fphm }) {
    // A serial number decides alone; without one, code and number must both fit.
    const invoice = findInvoice(device, { fpqqlsh: serialNo, fpdm, fphm })
    if (!invoice) return notFound
    // Only the path is returned, without host and leading slash, as in code/80150231.pdf. Paper
    // invoices and unnumbered ones have no link.
    return invoice.url ? { returndata: { pdf_url: new URL(invoice.url).pathname.slice(1) } } : notReady
  },
  FPCXDZ(device, asked) {
    const invoice = findInvoice(device, asked)
    if (!invoice) return notFound
    const { dzdh: xhdwdzdh, yhzh: xhdwyhzh } = joined(device.seller)
    // `je` includes tax, so the net total is the difference: 172.00 less 9.74 is 162.26. The lines
    // are stored as JSON text and have to be parsed.
    return {
      kpxx: {
        fpdm: invoice.fpdm,
        fphm: invoice.fphm,
        fpzt: '0',
        scbz: '1',
        kprq: invoice.kprq.replace(/\D/g, ''),
        jqbh: device.skph,
        skm: '03*2+<71-0>5/8',
        jym: '62170938441275500918',
        tspz: '00',
        xhdwsbh: device.nsrsbh,
        xhdwmc: device.nsrmc,
        xhdwdzdh,
        xhdwyhzh,
        ghdwsbh: invoice.ghdwsbh ?? '',
        ghdwmc: invoice.ghdwmc ?? '',
        ghdwdzdh: invoice.ghdwdzdh ?? '',
        ghdwyhzh: invoice.ghdwyhzh ?? '',
        fyxm: { group: JSON.parse(invoice.groups) },
        hjje: (Number(invoice.je) - Number(invoice.se)).toFixed(2),
        hjse: invoice.se,
        jshj: invoice.je,
        bz: invoice.bz ?? '',
        skr: invoice.skr ?? '',
        fhr: invoice.fhr ?? '',
        kpr: invoice.kpr ?? '',
        jmbbh: '',
        qdbz: invoice.qdbz ?? '0',
      },
    }
  },
  SQYLJ(device, { fpqqlsh }) {
    const invoice = findInvoice(device, { fpqqlsh })
    if (!invoice) return notFound
    return isElectronic(invoice) && invoice.fphm
      ? { auth_url: `https://card.example.com/auth?order=${fpqqlsh}&money=${invoice.je}` }
      : notReady
  },
  FPTTLX(device, { gfmc }) {
    // The newest invoice comes first, so the buyer's latest address and bank are returned.
    const buyer = invoicesOf(device).find((it) => it.ghdwmc === gfmc)
    return buyer ? { gfxxs: { gfxx: { gfdzdh: buyer.ghdwdzdh ?? '', gfyhzh: buyer.ghdwyhzh ?? '' } } } : {}
  },

  HZXXBSC({ sheets, skph }, sheet) {
    // Date and position: the third sheet on 1 October 2026 gets 261001000003. The count is the
    // list's length, so removing sheets would repeat numbers.
    const number = `${day().slice(2)}${String(sheets.length + 1).padStart(6, '0')}`
    const answer: Fields = {
      sqdbh: skph + number,
      xxdbh: `3302${number}`,
      xxbztdm: 'TZD0000',
      xxbztms: '审核通过',
    }
    // The answer is spread after the request so that its fields win; the goods lines are not kept.
    sheets.push({ ...sheet, ...answer, xxbbh: answer.xxdbh, fyxm: undefined })
    return answer
  },
  HZXXBXZ({ sheets }, { tkrq_q, tkrq_z }) {
    // Compared as text with both ends included, which needs dates of one format.
    const found = sheets.filter(({ tkrq }) => tkrq >= tkrq_q && tkrq <= tkrq_z)
    return found.length ? { hzxxbxl: { group: found } } : {}
  },
}
