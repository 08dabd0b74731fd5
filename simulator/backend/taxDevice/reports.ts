/*
 * Answers documents on tax reporting, upload status and statistics out of a device's state. The
 * statistics, the upload status and repair share one selection of invoices by type and day. Two
 * things are written here: repair marks waiting invoices as uploaded, and JKHC adds a type to the
 * reported list, which JKSJCX reads to choose the month.
 */
import type { Fields } from '../fields.ts'
import { day, dayOf, moment } from './dates.ts'
import { TYPES, type TaxDevice } from './device.ts'
import type { Documents } from './documents.ts'
import { invoicesOf, isIssued } from './issuing.ts'
import { blanksLeft } from './stock.ts'

const issuedBetween = (device: TaxDevice, fplxdm: string, from: string, to: string) =>
  invoicesOf(device).filter((it) => {
    // Days are compared as text, so both bounds need eight digits without separators: '2024-05-03
    // 08:15:00' becomes '20240503'. Both bounds count, and an invoice without a number is left
    // out.
    const date = it.kprq.replace(/\D/g, '').slice(0, 8)
    return it.fplxdm === fplxdm && it.fphm && date >= from && date <= to
  })

/** Every fourth invoice waits for its upload until its day is repaired. */
const isUploaded = ({ scbz, fphm }: Fields) => (scbz ? scbz === '1' : Number(fphm) % 4 !== 0)

/** Uploads the invoices of some days that still wait, and counts them. */
export function repair(device: TaxDevice, { fplxdm, xfrq, kprqStart = xfrq, kprqEnd = xfrq }: Fields): Fields {
  // xfrq stands in for a missing start or end, so a request with xfrq alone repairs that single
  // day.
  const [from, to] = [kprqStart, kprqEnd].map((date) => date.replace(/-/g, ''))
  const waiting = issuedBetween(device, fplxdm, from, to).filter((it) => !isUploaded(it))
  // A set scbz overrides the rule by number: 00000008 waits by default and counts as uploaded from
  // here on.
  for (const invoice of waiting) invoice.scbz = '1'
  return { code: '0', count: waiting.length }
}

/** Copies, amount and tax of some invoices, under the names of one kind. */
const summed = (kind: string, invoices: Fields[]) => ({
  [`${kind}fpfs`]: String(invoices.length),
  [`${kind}fpljje`]: invoices.reduce((sum, { je, se }) => sum + Number(je) - Number(se), 0).toFixed(2),
  [`${kind}fpljse`]: invoices.reduce((sum, { se }) => sum + Number(se), 0).toFixed(2),
})

/** Tax reporting, upload status and statistics. */
export const reportDocuments: Documents = {
  /** Last month waits for its report until the 15th. */
  JKSJCX({ skph, reported }, { fplxdm }) {
    // An offset from the current month: -1 until the type is in reported, then 0, which moves the
    // period and the deadline on by one month.
    const month = reported.includes(fplxdm) ? 0 : -1
    return {
      fplxdm,
      jqbh: skph,
      kpjzsj: dayOf(month + 1, 15),
      bsqsrq: dayOf(month, 1),
      bszzrq: dayOf(month + 1, 0),
      zxbsrq: month ? dayOf(-1, 3) : day(),
      scjzrq: '15',
      dqsz: moment(),
    }
  },
  SJCB: (_device, { fplxdm }) => ({ returnmsg: `${TYPES[fplxdm]}抄报成功` }),
  JKHC({ reported }, { fplxdm }) {
    reported.push(fplxdm)
    return { returnmsg: `${TYPES[fplxdm]}反写成功` }
  },

  TJXXCX(device, { fplxdm, qsrq, zzrq }) {
    const issued = issuedBetween(device, fplxdm, qsrq, zzrq)
    // An amount of zero falls into neither group, though it still counts in qckcfs below, which is
    // worked out backwards: 10 left, 1 spoilt and 4 issued give 15.
    const [positive, negative] = [issued.filter(({ je }) => Number(je) > 0), issued.filter(({ je }) => Number(je) < 0)]
    const isVoid = (it: Fields) => !isIssued(it)
    const [stock, spoilt] = [blanksLeft(device, fplxdm), device.spoilt.filter((it) => it === fplxdm).length]
    return {
      tjxx: {
        group: {
          qckcfs: String(stock + spoilt + issued.length),
          lgfpfs: '0',
          thfpfs: '0',
          kffpfs: String(spoilt),
          qmkcfs: String(stock),
          ...summed('zs', positive.filter(isIssued)),
          ...summed('zf', positive.filter(isVoid)),
          ...summed('fs', negative.filter(isIssued)),
          ...summed('ff', negative.filter(isVoid)),
        },
      },
    }
  },
  HQSCBZYQBZ(device, { fplxdm, cxtj }) {
    // cxtj holds two days run together: '2024050120240531' gives '20240501' and '20240531'.
    const issued = issuedBetween(device, fplxdm, cxtj.slice(0, 8), cxtj.slice(8))
    const group = issued.map((it) => {
      const flag = isUploaded(it) ? '1' : '0'
      return { fpdm: it.fpdm, fphm: it.fphm, kprq: it.kprq.replace(/\D/g, ''), scbz: flag, yqbz: flag }
    })
    return { returndata: { fpxx: { group } } }
  },
}
