/*
 * Pins down the exact text of the documents sent to the tax device, one builder of `requestXml`
 * after another. Most have the same frame and a flat list of fields, so a table compares them with
 * a short notation that `elements` expands. Documents with groups, defaults or a different frame
 * have tests of their own, some of which read the result back with `readXml`. The last tests cover
 * escaping and the record for print terminals, which is an object and not XML.
 */
import { describe, expect, test } from 'vitest'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { readXml } from '@/invoiceGateway/documents/xml'
import { signedInAs } from '../world'

/** The whole document around what stands in its `input`. */
const document = (id: string, input: string) =>
  `<?xml version="1.0" encoding="utf-8"?><business id="${id}"><body><input>${input}</input></body></business>`

/** `a=1 b= c` stands for the elements a, b and c, the last of them without a value from the caller. */
const elements = (text: string) =>
  text
    .split(' ')
    .map((field) => {
      // The default applies just where there is no equals sign: `fplxdm` becomes an element with
      // the word undefined in it, while `bm=` becomes an empty one. A value can't contain a blank
      // or an equals sign.
      const [name, value = 'undefined'] = field.split('=')
      return `<${name}>${value}</${name}>`
    })
    .join('')

/** The same notation for the record that a caller gives. */
const record = (text: string) => Object.fromEntries(text.split(' ').map((field) => field.split('=')))

const jsbh = '9133~~1'
/**
 * Shared by SJCB and JKHC, which arrange the same fields in a different order.
 */
const report = { sblx: '1', jsbh, fplxdm: '026', bsqsrq: 'A', bszzrq: 'B', kpjzrq: 'C', dqsz: 'D' }

// The whole text is compared, so the order of the fields counts as much as their values. Several
// values are not given by the caller but added by the builder, such as `whbz=1` for SPBM or
// `cxfs=1` for FPCX. An empty `fplxdm` for SKPXXCX ends as the word undefined, while the number 0
// for SQSLCX is kept. In CHANGEPWD the passwords appear as 32 upper-case hex digits, and type 1
// carries the code in place of the old password.
test.each<[string, string, string]>([
  ['SPBM', requestXml.SPBM({ jsbh }), 'jsbh=9133~~1 whbz=1'],
  ['SPBMSC', requestXml.SPBMSCXml({ jsbh, whbz: '1', bm: '109', pid: 7 }), 'jsbh=9133~~1 whbz=1 bm=109 pid=7'],
  ['SPBMMRZ', requestXml.SPBMMRZxml({ ...requestXml.getSPBMSZObj(), jsbh }), 'jsbh=9133~~1 whbz=1 bm= pid='],
  ['SKPXXCX', requestXml.SKPXXCX({ jsbh, fplxdm: '' }), 'jsbh=9133~~1 fplxdm'],
  ['SKPXXCX', requestXml.SKPXXCX({ jsbh, fplxdm: '026' }), 'jsbh=9133~~1 fplxdm=026'],
  [
    'TERMINALMANAGE',
    requestXml.terminalmanageZxml({ type: 4, searchtype: 1, searchid: 8, merchantid: 8, userCode: '' }),
    'type=4 searchtype=1 searchid=8 merchantid=8 storeid terminalid terminalids terminals kpddm kpdmc jsbh deviceid devicetype fplxdm contacts address bankname bankaccount userCode=',
  ],
  ['JKSJCX', requestXml.JKSJCXXml({ jsbh, fplxdm: '026' }), 'sblx jsbh=9133~~1 fplxdm=026'],
  [
    'SJCB',
    requestXml.SJCBxml(report),
    'sblx=1 jsbh=9133~~1 fplxdm=026 czlx=1 bspkl= bsqsrq=A bszzrq=B kpjzrq=C dqsz=D kpjh=0 ipdz=192.0.2.1 dkh=12368',
  ],
  [
    'JKHC',
    requestXml.JKHCxml(report),
    'sblx=1 jsbh=9133~~1 fplxdm=026 czlx=1 bspkl= kpjh=0 bsqsrq=A bszzrq=B kpjzrq=C dqsz=D bspxml= ipdz=192.0.2.1 dkh=12368',
  ],
  ['SQSLCX', requestXml.SQSLCX({ jsbh, fplxdm: 0 }), 'jsbh=9133~~1 fplxdm=0'],
  ['DQFPXX', requestXml.DQFPXX({ jsbh }), 'jsbh=9133~~1 fplxdm'],
  ['GETUSERTYPE', requestXml.GETUSERTYPE('9133'), 'userCode=9133'],
  ['SENDMESSAGE', requestXml.SENDMESSAGENINGBO('9133'), 'sh=9133'],
  [
    'CHANGEPWD',
    requestXml.CHANGEPWDNINGBO('9133', 0, '', 'abc', '密ÿ'),
    'sh=9133 type=0 oldPwd=900150983CD24FB0D6963F7D28E17F72 newPwd=B5909D655652791C31BE8B9D8558CFE3',
  ],
  [
    'CHANGEPWD',
    requestXml.CHANGEPWDNINGBO('9133', 1, '0042', 'abc', ''),
    'sh=9133 type=1 verifyCode=0042 newPwd=D41D8CD98F00B204E9800998ECF8427E',
  ],
  ['QYXXCX', requestXml.QYXXCXXML(jsbh), 'jsbh=9133~~1'],
  [
    'QYXXSZ',
    requestXml.QYXXSZXML({ jsbh, dz: '灵桥路8', dh: '号', yh: '工行1', zh: '2' }),
    'jsbh=9133~~1 dz=灵桥路8 dh=号 yh=工行1 zh=2',
  ],
  ['FPCX', requestXml.FPCXxml({ jsbh, fplxdm: '026', cxtj: '88' }), 'jsbh=9133~~1 fplxdm=026 cxfs=1 cxtj=88'],
  [
    'GETFPCX',
    requestXml.GETFPCXxml({ nsrsbh: '9133', fplxdm: '026', fpdm: '', fphm: '', serialNo: '88', terminalType: 0 }),
    'nsrsbh=9133 fplxdm=026 fpdm= fphm= mxFlag=0 pdfFlag=1 serialNo=88 terminalType=0',
  ],
  [
    'FPCXDZ',
    requestXml.FPCXDZxml({ jsbh, fplxdm: '007', fpdm: '33', fphm: '44', fpqqlsh: '88' }),
    'jsbh=9133~~1 fplxdm=007 cxfs=0 fpdm=33 fphm=44 fpqqlsh=88',
  ],
  [
    'SQYLJ',
    requestXml.SQYLJXml({ fpqqlsh: '88', jshj: '9.00', kprq: '20261001' }),
    'fpqqlsh=88 jshj=9.00 kprq=20261001 source=app redirect_url= type=2',
  ],
  ['FPTTLX', requestXml.FPTTLXXML({ jsbh, gfmc: '甲公司' }), 'jsbh=9133~~1 gfmc=甲公司'],
  [
    'FPSLZTCX',
    requestXml.olineApplyZTCX({ jsbh, fplxdm: '026', slqssj: '20261001', sljzsj: '20261031', slxh: '', clzt: '0' }),
    'jsbh=9133~~1 fplxdm=026 slqssj=20261001 sljzsj=20261031 slxh= clzt=0',
  ],
  ['JBRCX', requestXml.olineApplyJBRCX({ jsbh, fplxdm: '026' }), 'jsbh=9133~~1 fplxdm=026 flag=0'],
  ['FPSLZBXXCX', requestXml.olineApplyZBXXCX({ jsbh }), 'jsbh=9133~~1'],
  ['FPLGXXTBCX', requestXml.olineApplyTBCX({ jsbh }), 'jsbh=9133~~1'],
  [
    'HZXXBXZ',
    requestXml.HZXXBXZXML({ jsbh, tkrq_q: '2026-10-01', tkrq_z: '2026-10-31' }),
    'jsbh=9133~~1 yqzt=N tkrq_q=2026-10-01 tkrq_z=2026-10-31 ghdwdm= xhdwdm= xxbbh= xxbfw=0 pageno=1 pagesize=',
  ],
])('%s', (id, built, fields) => expect(built).toBe(document(id, elements(fields))))

describe('the documents with a shape of their own', () => {
  test('an enterprise record is asked for without input', () => {
    // Here the fields stand directly in the body. The third argument comes second in the document,
    // ahead of the taxpayer's number.
    const body = '<sksbbh>66</sksbbh><kpzdbs>1</kpzdbs><nsrsbh>9133</nsrsbh>'
    const expected = document('QYXX_GET', '').replace('<input></input>', body)
    expect(requestXml.QYXX_GET('66', '9133', '1')).toBe(expected)
  })

  // Lays the given goods over the default object, builds the document and reads it back, so a test
  // can check the order of the names apart from the values.
  const setting = (goods: Record<string, unknown>) => {
    const { input } = readXml(requestXml.SPBMSZXml({ ...requestXml.getSPBMSZObj(), ...goods })).business.body
    return { names: Object.keys(input).join(' '), input }
  }
  // The order of the elements after `czlx` and `whbz`. It is compared as one string, so moving a
  // name fails the test.
  const GOODS =
    'bm pid mc spbmjc zzstsgl zzszcyj zzstsgldm xfsgl xfszcyj xfstsgldm gjz hzx kyzt yxbz prov by1 by2 by3 bb gdqjzsj qysj gxsj jm syyh yhlx mslx kysl sl ggxh jldw dj hsbz zzssl jsbh sypc czydm sysj cmbz sm hgpm gmtjdm'

  test('a goods code comes with its defaults', () => {
    // Three of these are ignored: `kyzt` comes out as Y, and `by1` and `cmbz` come out empty,
    // whatever the caller says.
    const given = { czlx: 1, whbz: '1', kyzt: 'N', by1: 'x', cmbz: 'x', mc: { __cdata: '甲 & 乙' } }
    // Spreading an undefined value wipes out the default object's own entry, so the builder itself
    // has to fill in Y and 0.00.
    const { names, input } = setting({ ...given, yxbz: undefined, sl: undefined, dj: undefined })
    expect(names).toBe(`czlx whbz ${GOODS}`)
    expect(input).toMatchObject({ czlx: '1', whbz: '1', kyzt: 'Y', by1: '', cmbz: '', mc: '甲 & 乙' })
    expect(input).toMatchObject({ yxbz: 'Y', sl: '0.00', dj: '' })
    // An empty string counts as given and is not replaced by the default.
    expect(setting({ yxbz: '', sl: '' }).input).toMatchObject({ yxbz: '', sl: '' })

    signedInAs('13800000001', { tag: 'rizi' })
    // With this tag `whbz` is left out even though the caller gives it.
    expect(setting(given).names).toBe(`czlx ${GOODS}`)
    expect(Object.keys(requestXml.getSPBMSZObj())).toHaveLength(40)
  })

  test('blank invoices are applied for, and entered, with blanks between the tags', () => {
    // None of the fields about the recipient is given. They must come out as empty elements, not
    // with the word undefined as in the flat documents above.
    const application = { jsbh, fplxdm: '026', fpzldm: '11', slsl: '25', slsj: '20261001080000', zjlx: '201' }
    const start = elements(
      'jsbh=9133~~1 fplxdm=026 fpzldm=11 slsl=25 slsj=20261001080000 zjlx=201 zjhm=33 jbrxm=陈晨 slfs=1 slsm=日常',
    )
    // The blanks inside and after `psxx` belong to the expected text, and `slfs=1` is the
    // builder's own addition.
    expect(requestXml.olineApplyFPSL({ ...application, zjhm: '33', jbrxm: '陈晨', slsm: '日常' })).toBe(
      document('FPSL', `${start}<psxx> ${elements('sjrxm= sjrdz= yddh= gddh= yb= bz=')}</psxx> `),
    )
    const batch = { fplx_dm: '026', fpdm: '033', fphm_q: '00000001', fphm_z: '00000025', fs: '25', gpzt: '0' }
    const group = elements('fplx_dm=026 fpdm=033 fphm_q=00000001 fphm_z=00000025 fs=25 gpzt=0')
    // The device number moves out of the batch to the front, and the batch itself becomes group 1.
    expect(requestXml.olineApplyGPLR({ ...batch, jsbh })).toBe(
      document('FPWSGPLR', `<jsbh>${jsbh}</jsbh><fpxl> <group xh="1">${group}</group></fpxl>`),
    )
  })

  test('a red-letter sheet numbers its lines and names the goods as text', () => {
    const line = record(
      'dw=盒 dj=50 sl=0.13 ggxh= spsl=-2 je=-100.50 se=-13.07 spbm=103 zxbm=01 yhzcbs=0 lslbs= zzstsgl=',
    )
    // The buyer's number is given as `ghdwsbh` but is written as `ghdwdm`.
    const sheet = record(
      'jsbh=9133~~1 xxblx=0 yfpdm=33 yfphm=44 szlb=1 dslbs=0 tkrq=2026-10-01 ghdwmc=甲 ghdwsbh=9144 xhdwmc=乙 xhdwdm=9133 zhsl= sqsm=0000000100 sqly=8 lxdh= hsslbs=0 bmbbbh=',
    )
    // One name is wrapped as CDATA and the other is plain. Both must arrive as plain text.
    const groups = [
      { ...line, spmc: { __cdata: '茶' } },
      { ...line, spmc: '糖' },
    ]
    // The totals are given as numbers and appear in their shortest form: -100.5, where the text
    // -100.50 in a line keeps its zero.
    const head =
      'jsbh=9133~~1 xxblx=0 yfpdm=33 yfphm=44 szlb=1 dslbs=0 tkrq=2026-10-01 ghdwmc=甲 ghdwdm=9144 xhdwmc=乙 xhdwdm=9133 hjje=-100.5 zhsl= hjse=-13 sqsm=0000000100 sqly=8 lxdh= hsslbs=0 bmbbbh='
    // The name leads the group, and `hsbz=N` is added between the tax and the goods code. The
    // numbering of the lines starts at 1, and `count` is the number of groups.
    const group = (xh: number, name: string) =>
      `<group xh="${xh}">${elements(`spmc=${name} dw=盒 dj=50 sl=0.13 ggxh= spsl=-2 je=-100.50 se=-13.07 hsbz=N spbm=103 zxbm=01 yhzcbs=0 lslbs= zzstsgl=`)}</group>`
    const lines = `<fyxm count="2">${group(1, '茶')}${group(2, '糖')}</fyxm>`
    expect(requestXml.HZXXBSCXML({ ...sheet, hjje: -100.5, hjse: -13, groups })).toBe(
      document('HZXXBSC', elements(head) + lines),
    )
  })
})

test('a name stays one value, whatever it holds', () => {
  // Holds what could end an element, a CDATA section or a string early, or open a comment.
  const name = `<b>"甲" & '乙'</b>]]><!-- `
  // The null character and the lone surrogate are not allowed in XML and are dropped, while the
  // complete character after them stays. Angle brackets and ampersands are escaped, quotation
  // marks are left alone.
  expect(requestXml.FPTTLXXML({ jsbh, gfmc: `${name}\u0000\uD800\u{1F375}` })).toBe(
    document('FPTTLX', `<jsbh>${jsbh}</jsbh><gfmc>&lt;b&gt;"甲" &amp; '乙'&lt;/b&gt;]]&gt;&lt;!-- \u{1F375}</gfmc>`),
  )
  // Reading reverses the escaping exactly, so nothing of the name is lost on the way.
  expect(readXml(requestXml.GETUSERTYPE(name)).business.body.input.userCode).toBe(name)
})

test('a print terminal gets the invoice as the tax device holds it', () => {
  // A single line of goods is an object under `group`, not a list, and `qtxm` is an empty string.
  // The result must have lists in both places.
  const face = {
    ...record('jsbh=9133~~9 fpqqlsh=88 fplxdm=007 dylx= fpdm=33 tspz=08 jmbbh= qtxm='),
    bz: { __cdata: '备注' },
    fyxm: { _count: '1', group: { spmc: '茶' } },
  }
  // The empty `dylx` becomes the number 0, `tspz` 08 becomes 00, and the empty `jmbbh` is filled
  // with the request number 88. A missing `qdxm` turns into an empty list. Comparing the JSON text
  // also fixes the order of the keys.
  const { kpxx, ...request } = requestXml.getZNPrintParam(face)
  expect(request).toEqual({ jsbh: '9133~~9', fpqqlsh: '88', fplxdm: '007', dylx: 0, dyfs: 1, printername: '' })
  expect(JSON.stringify(kpxx)).toBe(
    '[{"fpdm":"33","tspz":"00","fyxm":[{"spmc":"茶"}],"qdxm":[],"qtxm":[],"bz":{"__cdata":"备注"},"jmbbh":"88"}]',
  )
  const list = requestXml.getZNPrintParam({ dylx: '1' })
  expect(list.dylx).toBe('1')
  // Without a request number there is nothing to fill in, and a `dylx` that is given stays the
  // string it was.
  expect(list.kpxx[0]!.jmbbh).toBeUndefined()
})
