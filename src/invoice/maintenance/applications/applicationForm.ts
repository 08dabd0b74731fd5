/*
 * Turns a buyer's application into the form that the entry screen starts from. Issuer and device
 * settings come from `issueSettings`, the buyer, goods and totals from the application, and a new
 * serial ties the two together.
 */
import { storedIssuerInfo } from '@/invoice/config/issuerNames'
import { hasStoredDevice } from '@/invoiceGateway/configuredDevice'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { kvAppId } from '@/platform/configuration'
import { CommonTools } from '@/services/CommonTools'
import { seller, type Code } from '@/session/user'
import type { BuyerApplication } from './application'

const ADMINISTRATOR = '管理员'

const DEFAULTS = {
  auto_print: 0,
  jsbh: '',
  devicetype: '',
  unionMerchantId: '' as Code,
  xsfmc: '',
  nsrsbh: '',
  qdbz: 0,
  kplx: '0',
  skr: ADMINISTRATOR,
  fhr: ADMINISTRATOR,
  kpr: ADMINISTRATOR,
}

/**
 * Without a stored device the plain defaults are returned, even if seller data exists. That is the
 * shared `DEFAULTS` object itself, so callers must copy it and not change it.
 */
function issueSettings(): typeof DEFAULTS {
  if (!hasStoredDevice()) return DEFAULTS
  const { unionMerchantId = '', xsfmc = '', xsfnsrsbh: nsrsbh = '' } = seller()
  const { skr, fhr, kpr } = storedIssuerInfo()
  // `||` also replaces names stored as empty text, so none of the three is left blank.
  const names = { skr: skr || ADMINISTRATOR, fhr: fhr || ADMINISTRATOR, kpr: kpr || ADMINISTRATOR }
  return { ...DEFAULTS, jsbh: storedDevice().device ?? '', unionMerchantId, xsfmc, nsrsbh, ...names }
}

/** The number under which the merchant centre will know the invoice. */
const newSerial = (merchantId: Code) =>
  `VUVU${merchantId}${Math.ceil(Date.now() / 1000)}${Math.floor(Math.random() * 10_000) + 1}`

/** The form with which the entry screen starts. */
export function applicationForm(application: BuyerApplication, fplxdm: string) {
  // Read once, so the serial carries the same merchant id as the form. With id 42, a clock of
  // 1700000000123 ms and a random 0.5, the serial is VUVU, 42, 1700000001 and 5001 in one string.
  // Without a device the id part is empty.
  const settings = issueSettings()
  return {
    ...settings,
    dqfpdm: '',
    dqfphm: '',
    fplxdm,
    ghdwmc: application.ghdwmc || '',
    ghdwsbh: application.ghdwsbh || '',
    ghdwdzdh: application.ghdwdzdh || '',
    ghdwyhzh: application.ghdwyhzh || '',
    groups: JSON.stringify(application.goods_info || []),
    hjje: application.totalJe || 0,
    hjse: application.totalSe || 0,
    bz: application.bz || '',
    sprsjh: application.sprsjh,
    tzdbh: '',
    order_no: '',
    order_type: '',
    kprq: CommonTools.getNowFormatDate(),
    tspz: application.tspz || '00',
    kvAppId,
    fpqqlsh_3rd: newSerial(settings.unionMerchantId),
    kvSeq: application.seq,
    id: 'APPLY',
  }
}
