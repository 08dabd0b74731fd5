/*
 * Files an invoice for an amount sent by the phone: it splits off the tax, has the merchant's
 * device issue a one-line invoice and gives back the stored result.
 */
import type { Subject } from '../subject.ts'
import { findInvoice, issue } from '../taxDevice/issuing.ts'

const RATE = 0.03

/** Where the phone's native part files what it issues on a SIM-key device. */
export const simkey: Subject = ({ taxDevices }) => ({
  '/api/invoice/add'({ unionMerchantId, orderId, je, fpdm: yfpdm, fphm: yfphm }) {
    const device = taxDevices.find({ unionMerchantId })
    if (!device) return { code: 1, errmsg: '商户不存在' }
    // The amount includes the tax: 103 holds 3.00 tax and 100.00 net. The net is taken from the
    // rounded tax so that both add up to the amount again.
    const se = ((je * RATE) / (1 + RATE)).toFixed(2)
    const net = (je - Number(se)).toFixed(2)
    // For a negative amount the quantity carries the sign and the unit price doesn't: -103 gives a
    // quantity of -1, a price of 100.00 and a net of -100.00.
    const groups = [
      { fphxz: '0', spmc: '消费', spsl: `${Math.sign(je)}`, dj: net.replace('-', ''), je: net, se, sl: `${RATE}` },
    ]
    const reply = issue(device, {
      id: 'SIMKY',
      fplxdm: '026',
      ghdwmc: '个人',
      checkQuato: 0,
      unionMerchantId,
      je,
      se,
      groups,
      ...(je < 0 ? { kplx: '1', yfpdm, yfphm } : { kplx: '0' }),
      ...(orderId && { order_no: orderId, order_type: 'trans' }),
    })
    if (reply.code !== 0) return reply
    device.underWay.set(reply.fpqqlsh, 0)
    return { code: 0, invoice: findInvoice(device, reply) }
  },
})
