/*
 * Turns plain values into the XML texts that devices and platforms receive. A builder passes its
 * fields through a space-separated name list, which fixes their order and drops whatever isn't
 * listed, and `writeDocument` wraps the result in a `business` element whose `id` names the
 * request. Defaults stand in only for null or undefined, and a listed field with neither value nor
 * default is written as the word "undefined". Nothing is sent from here: callers such as
 * `searchDevices` hand the text on. `getSPBMSZObj` and `getZNPrintParam` return objects instead of
 * text.
 */
import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { SERVER_ENV } from '@/platform/configuration'
import { asList } from '@/services/backend/asList'
import type { OptionalFields } from '@/services/backend/reply'
import { isRiziUser, type Code } from '@/session/user'
import { documentBuilder, withLineBreaks, pickFields, writeDocument } from './requestXmlFields'
import { getZNPrintParam } from './requestXmlPrint'

/**
 * The order here is the order of the elements in SPBMSZ. The space before each closing quote
 * matters: without it the last name of one line and the first of the next would fuse into one.
 */
const GOODS =
  'bm pid mc spbmjc zzstsgl zzszcyj zzstsgldm xfsgl xfszcyj xfstsgldm gjz hzx kyzt yxbz prov by1 by2 by3 bb gdqjzsj ' +
  'qysj gxsj jm syyh yhlx mslx kysl sl ggxh jldw dj hsbz zzssl jsbh sypc czydm sysj cmbz sm hgpm gmtjdm'

/** A goods code to add or change, with every field empty that a screen may fill. */
function getSPBMSZObj(): Record<string, unknown> {
  const goods: Record<string, unknown> = {}
  // `by1` and `cmbz` stay out because `SPBMSZXml` sets both itself.
  for (const name of `czlx ${GOODS}`.split(' ')) if (name !== 'by1' && name !== 'cmbz') goods[name] = ''
  return goods
}

function SPBMSZXml(goods: Record<string, unknown>): string {
  // Starting from the blank record makes a missing field an empty element instead of the word
  // "undefined". An empty string counts as given: a missing `sl` becomes 0.00, but a `sl` of ''
  // stays empty.
  const usual = { ...getSPBMSZObj(), whbz: '', yxbz: 'Y', sl: '0.00' }
  // `whbz` can keep its default above even when it is left out here, since only listed names are
  // written.
  const names = `czlx ${isRiziUser() ? '' : 'whbz '}${GOODS}`
  // `kyzt`, `by1` and `cmbz` come after the spread, so they override whatever the caller's record
  // holds.
  return writeDocument('SPBMSZ', { input: pickFields(names, { ...goods, kyzt: 'Y', by1: '', cmbz: '' }, usual) })
}

/**
 * A search fills only a few of these. The others, such as `terminalid`, still go out, holding the
 * word "undefined".
 */
const TERMINAL =
  'type searchtype searchid merchantid storeid terminalid terminalids terminals kpddm kpdmc jsbh deviceid devicetype ' +
  'fplxdm contacts address bankname bankaccount userCode'

/** The same in every report to the tax office; `ipdz` and `dkh` are where the device sends it. */
const report = { czlx: '1', bspkl: '', kpjh: '0', bspxml: '', ipdz: SERVER_ENV.get('ipdz'), dkh: '12368' }

/**
 * Hashes one byte per UTF-16 unit, keeping its low eight bits: "é" is the single byte 233, where
 * UTF-8 would give two. Another encoding would change the digest of such passwords.
 */
const digest = (password: string) =>
  bytesToHex(md5(Uint8Array.from(password.split(''), (character) => character.charCodeAt(0)))).toUpperCase()

function CHANGEPWDNINGBO(sh: string, type: Code, verifyCode: string, oldPwd: string, newPwd: string): string {
  // Type 0, as number or text, proves the user by the old password's digest. Any other type is
  // sent as 1 with the code as it was entered, and `oldPwd` is ignored.
  const proof = String(type) === '0' ? { type: '0', oldPwd: digest(oldPwd) } : { type: '1', verifyCode }
  return writeDocument('CHANGEPWD', { input: { sh, ...proof, newPwd: digest(newPwd) } })
}

const LINE = 'spmc dw dj sl ggxh spsl je se hsbz spbm zxbm yhzcbs lslbs zzstsgl'
const SHEET =
  'jsbh xxblx yfpdm yfphm szlb dslbs tkrq ghdwmc ghdwdm xhdwmc xhdwdm hjje zhsl hjse sqsm sqly lxdh hsslbs bmbbbh'

/** Hands in a red-letter sheet; its `groups` are the lines. */
function HZXXBSCXML(sheet: Record<string, unknown>): string {
  const lines = asList(sheet.groups)
  // The underscore makes `_xh` an attribute, counted from 1 in list order. `hsbz` is N on each
  // line, whatever the sheet's line says.
  const group = lines.map((line, at) => ({ _xh: at + 1, ...pickFields(LINE, { ...line, hsbz: 'N' }) }))
  const usual = { xxblx: 0, szlb: '1', zhsl: '', hsslbs: '0', bmbbbh: '' }
  // The buyer's number is read from `ghdwsbh` and sent as `ghdwdm`; a `ghdwdm` already on the
  // sheet is overridden.
  const head = pickFields(SHEET, { ...sheet, ghdwdm: sheet.ghdwsbh }, usual)
  // The array becomes one `group` element per line, and `count` equals their number: three lines
  // give a count of 3 and `xh` 1 to 3.
  return writeDocument('HZXXBSC', { input: { ...head, fyxm: { _count: lines.length, group } } })
}

const APPLICATION = 'jsbh fplxdm fpzldm slsl slsj zjlx zjhm jbrxm slfs slsm'
/**
 * Lets an application without delivery details send these elements empty.
 */
const noDelivery = { sjrxm: '', sjrdz: '', yddh: '', gddh: '', yb: '', bz: '' }

// These two documents keep whitespace between the tags, because their receivers expect it.
const olineApplyFPSL = (application: Record<string, unknown>) =>
  writeDocument('FPSL', {
    input: {
      ...pickFields(APPLICATION, application, { slfs: '1' }),
      psxx: { __text: ' ', ...pickFields('sjrxm sjrdz yddh gddh yb bz', application, noDelivery) },
      __text: ' ',
    },
  })

/**
 * Enters a single range per document, hence the fixed `xh` of 1. Keys are written in order, so the
 * blank stands before the group.
 */
const olineApplyGPLR = (batch: Record<string, unknown>) =>
  writeDocument('FPWSGPLR', {
    input: {
      ...pickFields('jsbh', batch),
      fpxl: { __text: ' ', group: { _xh: 1, ...pickFields('fplx_dm fpdm fphm_q fphm_z fs gpzt', batch) } },
    },
  })

/** The documents for tax devices and invoice platforms: text to be passed on by the invoice back end. */
export const requestXml = {
  // Goods codes
  SPBM: documentBuilder('SPBM', 'jsbh whbz', { whbz: '1' }),
  getSPBMSZObj,
  SPBMSZXml,
  SPBMSCXml: documentBuilder('SPBMSC', 'jsbh whbz bm pid', { whbz: '1' }),
  SPBMMRZxml: documentBuilder('SPBMMRZ', 'jsbh whbz bm pid', { whbz: '1' }),

  // Devices and accounts
  SKPXXCX: ({ jsbh, fplxdm }: OptionalFields<'jsbh fplxdm'>) =>
    writeDocument('SKPXXCX', { input: pickFields('jsbh fplxdm', { jsbh, fplxdm: fplxdm || undefined }) }),
  terminalmanageZxml: documentBuilder('TERMINALMANAGE', TERMINAL),
  SQSLCX: documentBuilder('SQSLCX', 'jsbh fplxdm'),
  DQFPXX: documentBuilder('DQFPXX', 'jsbh fplxdm'),
  // The caller passes the taxpayer's number, which travels under the name `userCode`.
  GETUSERTYPE: (userCode: string) => writeDocument('GETUSERTYPE', { input: { userCode } }),
  SENDMESSAGENINGBO: (sh: string) => writeDocument('SENDMESSAGE', { input: { sh } }),
  CHANGEPWDNINGBO,

  // Reports to the tax office
  JKSJCXXml: documentBuilder('JKSJCX', 'sblx jsbh fplxdm'),
  SJCBxml: documentBuilder('SJCB', 'sblx jsbh fplxdm czlx bspkl bsqsrq bszzrq kpjzrq dqsz kpjh ipdz dkh', report),
  JKHCxml: documentBuilder(
    'JKHC',
    'sblx jsbh fplxdm czlx bspkl kpjh bsqsrq bszzrq kpjzrq dqsz bspxml ipdz dkh',
    report,
  ),
  HQSCBZYQBZ: withLineBreaks(documentBuilder('HQSCBZYQBZ', 'nsrsbh fplxdm cxfs cxtj', { cxfs: '1' })),
  TJXXCX: withLineBreaks(documentBuilder('TJXXCX', 'jsbh fplxdm qsrq zzrq')),

  // The seller
  QYXX_GET: (sksbbh: string, nsrsbh: string, kpzdbs: string) => writeDocument('QYXX_GET', { sksbbh, kpzdbs, nsrsbh }),
  // The number sits inside `input` here, whereas the fields of `QYXX_GET` stand directly under
  // `business`.
  QYXXCXXML: (jsbh: string) => writeDocument('QYXXCX', { input: { jsbh } }),
  QYXXSZXML: documentBuilder('QYXXSZ', 'jsbh dz dh yh zh'),

  // Issued invoices
  FPCXxml: documentBuilder('FPCX', 'jsbh fplxdm cxfs cxtj', { cxfs: '1' }),
  GETFPCXxml: documentBuilder('GETFPCX', 'nsrsbh fplxdm fpdm fphm mxFlag pdfFlag serialNo terminalType', {
    mxFlag: '0',
    pdfFlag: '1',
  }),
  FPCXDZxml: documentBuilder('FPCXDZ', 'jsbh fplxdm cxfs fpdm fphm fpqqlsh', { cxfs: '0' }),
  SQYLJXml: documentBuilder('SQYLJ', 'fpqqlsh jshj kprq source redirect_url type', {
    source: 'app',
    redirect_url: '',
    type: '2',
  }),
  FPTTLXXML: documentBuilder('FPTTLX', 'jsbh gfmc'),
  getZNPrintParam,

  // Blank invoices applied for online
  olineApplyZTCX: documentBuilder('FPSLZTCX', 'jsbh fplxdm slqssj sljzsj slxh clzt'),
  olineApplyJBRCX: documentBuilder('JBRCX', 'jsbh fplxdm flag', { flag: '0' }),
  olineApplyZBXXCX: documentBuilder('FPSLZBXXCX', 'jsbh'),
  olineApplyFPSL,
  olineApplyTBCX: documentBuilder('FPLGXXTBCX', 'jsbh'),
  olineApplyGPLR,

  // Red-letter sheets
  HZXXBSCXML,
  HZXXBXZXML: documentBuilder('HZXXBXZ', 'jsbh yqzt tkrq_q tkrq_z ghdwdm xhdwdm xxbbh xxbfw pageno pagesize', {
    yqzt: 'N',
    ghdwdm: '',
    xhdwdm: '',
    xxbbh: '',
    xxbfw: '0',
    pageno: '1',
    pagesize: '',
  }),
}
