/*
 * Takes an invoice from request to number, reversal or voiding. A request ends up held for
 * approval, open for self-service, applied for or under way. No timer runs: an invoice under way
 * is completed when somebody next reads the list, so readers must go through invoicesOf or
 * findInvoice and not the device's array.
 */
import type { Fields } from '../fields.ts'
import { day, written } from './dates.ts'
import { TYPES, type TaxDevice } from './device.ts'
import { currentBlank, takeBlank } from './stock.ts'
import { triggers } from './triggers.ts'

/** How long an invoice is under way. */
const MOMENT_MS = 3000
/**
 * For invoices whose goods trigger a late result.
 */
const LATE_MS = 40_000

const STATUS: Record<string, string> = {
  0: '开票成功',
  1: '开票失败',
  4: '开具成功后打印成功',
  5: '发票作废',
  6: '自助开票，商家上传成功',
  100: '查询中',
  101: '待开票',
  200: '待审批',
  201: '已审批待开票',
  202: '审核不通过',
}
/**
 * A voided invoice (5) is no longer among them and so drops out of the limits.
 */
const ISSUED = ['0', '2', '4']
export const isIssued = ({ status }: Fields) => ISSUED.includes(status)
export const isElectronic = ({ fplxdm }: Fields) => fplxdm === '026' || fplxdm === '028'

/**
 * Without a message the old one is cleared, so an earlier error does not outlive its status.
 */
export const setStatus = (invoice: Fields, status: string, errmsg = '') =>
  Object.assign(invoice, { status, statusstr: STATUS[status], errmsg })

/** The device's invoices. Pending ones whose delay is over are issued first, oldest first. */
export function invoicesOf(device: TaxDevice): Fields[] {
  // Oldest first, so that blank numbers go out in the order of the requests. An invoice without an
  // entry in `underWay`, such as the pending one from the history, stays pending, since comparing
  // with undefined is false.
  for (const invoice of device.invoices.toReversed())
    if (invoice.status === '100' && Date.now() >= device.underWay.get(invoice.fpqqlsh)!) complete(device, invoice)
  return device.invoices
}

export const findInvoice = (device: TaxDevice, { fpqqlsh, fpdm, fphm }: Fields) =>
  invoicesOf(device).find((it) => (fpqqlsh ? it.fpqqlsh === fpqqlsh : it.fphm === fphm && it.fpdm === fpdm))

function complete(device: TaxDevice, invoice: Fields): void {
  // Checked before a blank is taken, so a refused invoice uses up no number.
  if (triggers('refused', JSON.parse(invoice.groups)))
    return void setStatus(invoice, '1', '09D11F:超过离线开票限定时长')
  const blank = takeBlank(device, invoice.fplxdm)
  if (!blank) return void setStatus(invoice, '1', '00D103:发票已用完')
  setStatus(Object.assign(invoice, blank), '0')
  if (isElectronic(invoice)) invoice.url = `https://invoice.example.com/${blank.fpdm}/${blank.fphm}.pdf`
  const reversed = device.invoices.find((it) => it.fphm && it.fphm === invoice.yfphm && it.fpdm === invoice.yfpdm)
  if (!reversed) return
  reversed.fsfp_ids.push(invoice.fpqqlsh)
  // The reversal's amount is negative: 172.00 with a reversal of -50.00 leaves 122.00, and never
  // less than zero.
  reversed.syfpje = Math.max(0, Number(reversed.syfpje) + Number(invoice.je)).toFixed(2)
}

/** 0 within the limits, else the back end's code for the limit that this amount exceeds. */
export function checkLimit(device: TaxDevice, je: unknown): 0 | 20003 | 20004 {
  if (Number(je) > (device.limitPerInvoice ?? Infinity)) return 20003
  const now = new Date()
  const { month, quarter } = device.limits
  const since = (month: number) => written(new Date(now.getFullYear(), month))
  // Starts from the new amount, so the result is the total as it would be after issuing. Reversals
  // lower it.
  const sum = (from: string) =>
    invoicesOf(device)
      .filter((it) => isIssued(it) && it.kprq >= from)
      .reduce((total, it) => total + Number(it.je), Number(je))
  // A total equal to the limit still passes. The quarter starts at a multiple of three: August,
  // index 7, counts from July, index 6.
  if (month && sum(since(now.getMonth())) > month) return 20003
  return quarter && sum(since(Math.floor(now.getMonth() / 3) * 3)) > quarter ? 20004 : 0
}

export function issue(device: TaxDevice, request: Fields): Fields {
  const { fplxdm, groups, je } = request
  if (!(fplxdm in TYPES) || !groups?.length || !Number(je))
    return { code: -1, errmsg: 'The given data failed to pass validation.' }

  // A serial number may be sent again after a failure, a rejection or an approval; the new record
  // then replaces the old one. Only issued invoices and those under way block it.
  const before = invoicesOf(device).find((it) => it.fpqqlsh === request.fpqqlsh)
  if (before && (isIssued(before) || before.status === '100')) return { code: 1, errmsg: '该发票已开具，请勿重复提交' }
  const fpqqlsh = request.fpqqlsh || `${day()}${device.skph.slice(-4)}${String(++device.requests).padStart(8, '0')}`
  const invoice: Fields = {
    ...request,
    fpqqlsh,
    jsbh: request.jsbh || device.skph,
    kprq: request.kprq || written(),
    groups: JSON.stringify(groups),
    fplxdmstr: TYPES[fplxdm],
    fpdm: '',
    fphm: null,
    syfpje: Number(je) > 0 ? je : '0',
    fsfp_ids: [],
    url: '',
  }
  device.invoices = [invoice, ...device.invoices.filter((it) => it !== before)]

  const isAgreed = before?.status === '201' || String(request.checkQuato) === '0'
  // Only the monthly or single-invoice limit holds an invoice back; exceeding the quarter (20004)
  // does not. An approved invoice sent again skips the check.
  if (!isAgreed && (checkLimit(device, je) === 20003 || triggers('held', groups))) {
    setStatus(invoice, '200')
    return { code: 200, errmsg: fpqqlsh, errormsg: fpqqlsh }
  }
  if (String(request.yhlx) === '1') {
    setStatus(invoice, '6')
    const qrcode = `https://invoice.example.com/self?fpqqlsh=${fpqqlsh}`
    return { code: 0, fpqqlsh, qrcode, kpjzsj: written(new Date(Date.now() + 30 * 86_400_000)), shbz: '' }
  }
  // An application (101) waits, since invoicesOf completes only status 100.
  setStatus(invoice, String(request.is_apply) === '1' ? '101' : '100')
  device.underWay.set(fpqqlsh, Date.now() + (triggers('late', groups) ? LATE_MS : MOMENT_MS))
  return { code: 0, fpqqlsh }
}

/**
 * Remembers the record object and not its serial number, so a repeated request starts anew.
 */
const polled = new WeakSet<Fields>()

/** The first query for an invoice that is under way finds no record yet. */
export function polledRecord(invoice: Fields | undefined): Fields | null {
  if (invoice?.status !== '100' || polled.has(invoice)) return invoice ?? null
  polled.add(invoice)
  return null
}

/** Voids an issued invoice, or under `zflx` 0 the blank one that is next. */
export function discard(device: TaxDevice, { zflx, fplxdm, fpdm, fphm }: Fields): Fields {
  const invoice = String(zflx) === '0' ? undefined : findInvoice(device, { fpdm, fphm })
  if (invoice) {
    if (isElectronic(invoice)) return { code: 1, errmsg: '电子发票无法作废' }
    if (!isIssued(invoice)) return { code: 1, errmsg: '该发票已作废' }
    setStatus(invoice, '5')
    return { code: 0 }
  }
  // Also reached when no issued invoice was found; the number must then be that of the next blank.
  if (currentBlank(device, fplxdm)?.fphm !== fphm) return { code: 1, errmsg: '只能作废当前空白发票' }
  takeBlank(device, fplxdm)
  device.spoilt.push(fplxdm)
  return { code: 0 }
}
