/*
 * Issues a failed invoice again from its stored record. `reInvocie` checks the device, asks the
 * user and hands `reissueRequest` to the shared issuing flow, whose resulting record goes back to
 * the screen through `show`. Buyer, amounts and goods lines come from the record, while seller and
 * device are read at the time of the call.
 */
import { checkInvoiceDeviceConfig } from '@/invoice/device/prompts'
import { reissueInvoice } from '@/invoice/issue/flow/issueRecord'
import { LINES_PER_SHEET } from '@/invoice/issue/print/sheets'
import { buyerTaxId, linesOf } from '@/invoice/stored/invoiceRecord'
import { kindOf } from '@/invoice/stored/openInvoice'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { LocalStore } from '@/platform/LocalStore'
import { CommonTools } from '@/services/CommonTools'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { getMerchantId, is, seller, type Code } from '@/session/user'
import { askConfirm } from '@/ui/popups'
import { once } from '@/ui/waiting'

/** The record's own flag holds, also the text "0". */
function listFlag(record: InvoiceRecord, devicetype: Code | undefined): Code {
  // Needs more lines than fit on a sheet: exactly `LINES_PER_SHEET` lines still go without a list.
  // Device types 1 and 2 never get one from this test.
  const hasList =
    is(record.fplxdm, INVOICE_TYPE.ordinary, INVOICE_TYPE.special) &&
    !is(devicetype, '1', '2') &&
    linesOf(record).length > LINES_PER_SHEET
  // An empty flag or a number 0 is falsy and gives way to the computed value.
  return record.qdbz || (hasList ? '1' : '0')
}

/** The failed invoice under its serial number, with the seller, device and time of now. */
function reissueRequest(record: InvoiceRecord) {
  const { bz, fhr, fpqqlsh, ghdwdzdh, ghdwmc, ghdwyhzh, je, kplx, kpr, order_no, order_type, se, skr, sprsjh } = record
  const { device, devicetype } = storedDevice()
  const { xsfmc, xsfnsrsbh } = seller()
  return {
    ...kindOf(record),
    fpqqlsh,
    kplx,
    je,
    se,
    bz,
    groups: linesOf(record),
    qdbz: listFlag(record, devicetype),
    ghdwmc,
    ghdwsbh: buyerTaxId(record),
    ghdwdzdh,
    ghdwyhzh,
    sprsjh,
    kpr,
    fhr,
    skr,
    order_no,
    order_type,
    auto_print: 0,
    tzdbh: '',
    kprq: CommonTools.getNowFormatDate(),
    device_id: LocalStore.get('uuid'),
    jsbh: device,
    device_type: devicetype,
    unionMerchantId: getMerchantId(),
    nsrsbh: xsfnsrsbh,
    xsfmc,
  }
}

/** Issues a failed invoice again. `show` gets the record that comes back. */
export const reInvocie = once(
  async (record: InvoiceRecord, show: (record: InvoiceRecord) => void) => {
    // The device check comes first, so the user isn't asked to confirm something that can't start.
    if (!checkInvoiceDeviceConfig() || !(await askConfirm('请仔细核对信息后再重新开具', { personal: true }))) return
    // The goods lines of the old record are spread last and replace whatever the polled record has
    // in `groups`, so the screen keeps its lines.
    await reissueInvoice(reissueRequest(record), (polled) => show({ ...polled, groups: record.groups }))
  },
  ({ fpqqlsh }) => `reissue ${fpqqlsh}`,
)
