/*
 * Builds the table of answers by path that stands for the invoice back end, working on the shop's
 * tax devices. Requests that concern a merchant pass through withDevice, those about a single
 * invoice through withInvoice, and both refuse when nothing is found, so the answers inside can
 * rely on it. Changes are made on the device's records themselves and show up in the lists at
 * once. The settings of stores live only in this closure, so another call of the function starts
 * without them.
 */
import type { Fields } from '../fields.ts'
import type { Shop } from '../shop.ts'
import type { Answer } from '../subject.ts'
import { catalogue, POLICIES, proposedCodes } from './catalogue.ts'
import { written } from './dates.ts'
import type { TaxDevice } from './device.ts'
import { checkLimit, discard, findInvoice, invoicesOf, isIssued, issue, polledRecord, setStatus } from './issuing.ts'
import { repair } from './reports.ts'
import { blanksLeft } from './stock.ts'

const done = { code: 0 }
const refused = (errmsg: string, code = 1) => ({ code, errmsg })

/**
 * The first is also the company that buys in the invented history, so a search for a title and the
 * recent buyers agree.
 */
const COMPANIES = [
  { ENTNAME: '宁波海川贸易有限公司', CREDITCODE: '91330200MA2DEMO21K' },
  { ENTNAME: '宁波海川船务有限公司', CREDITCODE: '91330200MA2DEMO22G' },
  { ENTNAME: '杭州云栖茶业有限公司', CREDITCODE: '91330100MA2DEMO23C' },
]

/** The kind of an invoice as the tax office's record calls it. */
const KINDS: Record<string, string> = { '004': '01', '007': '04', '025': '11', '026': '10', '028': '01' }

/** An invoice as the tax office knows it. */
const officialRecord = (device: TaxDevice, invoice: Fields) => ({
  FPZL: KINDS[invoice.fplxdm],
  FPDM: invoice.fpdm,
  FPHM: invoice.fphm,
  KPRQ: invoice.kprq.slice(0, 10),
  JQBH: device.skph,
  JE: (Number(invoice.je) - Number(invoice.se)).toFixed(2),
  SE: invoice.se,
  JSHJ: invoice.je,
  ZFBZ: invoice.status === '5' ? 'Y' : 'N',
  GFMC: invoice.ghdwmc,
  GFSBH: invoice.ghdwsbh,
  XFMC: device.nsrmc,
  XFSBH: device.nsrsbh,
  BZ: invoice.bz,
  DETAILLIST: {
    DETAIL: JSON.parse(invoice.groups).map((line: Fields) => ({
      HWMC: line.spmc,
      DJ: line.dj,
      SL: line.spsl,
      JE: line.je,
      SE: line.se,
    })),
  },
})

/** What the invoice back end does itself with the invoices of a device. */
export function operations({ taxDevices }: Shop): Record<string, Answer> {
  // Wraps an answer that needs a device. The whole request goes to the lookup, and the answer
  // receives the device along with it.
  const withDevice =
    (answer: (device: TaxDevice, asked: Fields) => unknown): Answer =>
    (asked) => {
      const device = taxDevices.find(asked)
      return device ? answer(device, asked) : refused('00F101:税控盘不存在')
    }
  /** Looks at every merchant's: a serial number comes alone, and a buyer checks what another shop has issued. */
  const search = (asked: Fields) =>
    taxDevices
      .all()
      .map((device) => ({ device, invoice: findInvoice(device, asked)! }))
      .find(({ invoice }) => invoice)
  // Passes the owner's device too, because deleting an invoice has to replace that device's list.
  const withInvoice =
    (answer: (invoice: Fields, asked: Fields, device: TaxDevice) => unknown): Answer =>
    (asked) => {
      const found = search(asked)
      return found ? answer(found.invoice, asked, found.device) : refused('没有找到该发票')
    }

  const storeSettings = new Map<string, string>()
  // One value for each pair of store and setting name; saving again overwrites it.
  const settingOf = ({ storeId, name }: Fields) => `${storeId} ${name}`

  return {
    // Issuing, and invoices that wait for approval
    '/api/invoice/issueWithoutPos': withDevice(issue),
    '/api/invoice/detail': (asked, { method }) => {
      // A GET is a poll, so its first look at an invoice under way gets null. Other methods see
      // the record at once. An unknown invoice is null as well, still with code 0.
      const invoice = search(asked)?.invoice
      return { ...done, data: method === 'GET' ? polledRecord(invoice) : (invoice ?? null) }
    },
    '/api/merchant/queryTaxReduction': ({ origin }) => (origin ? done : refused('地区不能为空')),
    '/api/invoice/queryAction': withInvoice(({ status }) => ({ ...done, data: { status: Number(status) } })),
    '/api/invoice/limit/check': withDevice((device, { je }) => ({ code: checkLimit(device, je) })),
    '/api/invoice/limit/search': withDevice(({ limits: { month, quarter } }) => ({
      ...done,
      result: { allInvoiceLimit: month, quarterLimit: quarter },
    })),
    '/api/invoice/limit/update': withDevice((device, { allInvoiceLimit, quarterLimit }) => {
      // The amounts are turned into numbers for checkLimit, where 0 switches a limit off.
      device.limits = { month: Number(allInvoiceLimit), quarter: Number(quarterLimit) }
      return done
    }),
    '/api/invoice/operateExceeded': withInvoice((invoice, { operation }) => {
      // Only a held invoice can be decided on, so a second decision is refused.
      if (invoice.status !== '200') return refused('该发票不在待审批状态')
      // The operation is itself the new status: 201 approves and 202 rejects. Approval does not
      // issue anything; the invoice must be sent again under the same serial number, and issue
      // then lets it pass the limit.
      setStatus(invoice, String(operation))
      return done
    }),
    '/api/invoice/pre_issue/delete': withInvoice((invoice, _asked, device) => {
      // Only an application that still waits can be withdrawn, so numbered invoices cannot vanish
      // this way.
      if (invoice.status !== '101') return refused('该发票不是预申请')
      // Compares the object itself, so just the record that was found goes.
      device.invoices = device.invoices.filter((it) => it !== invoice)
      return done
    }),
    '/api/invoice/delete': withInvoice((invoice, _asked, device) => {
      // The message is a list here, unlike in the other refusals.
      if (invoice.status !== '6') return { code: 1, errmsg: ['该自助开票已失效'] }
      device.invoices = device.invoices.filter((it) => it !== invoice)
      return done
    }),

    // Printing, links and sending again
    '/api/invoice/print': withInvoice((invoice) => {
      // The first print moves an issued invoice from 0 to 4. Printing again changes nothing, and
      // as 4 still counts as issued, it succeeds too.
      if (invoice.status === '0') setStatus(invoice, '4')
      return isIssued(invoice) ? done : refused('该发票尚未开具')
    }),
    '/api/invoice/znprint': ({ jsbh }) => (jsbh ? done : refused('请选择打印终端')),
    '/api/invoice/fpqddy': withInvoice(() => done),
    '/api/invoice/self_service/url': withInvoice(({ fpqqlsh }) => ({
      ...done,
      url: `https://invoice.example.com/self?fpqqlsh=${fpqqlsh}`,
      kpjzsj: written(new Date(Date.now() + 30 * 86_400_000)),
      shbz: '',
    })),
    '/api/invoice/message/resend': withInvoice(({ url }) => (url ? done : refused('电子发票尚未生成，请稍后重试'))),

    // Voiding
    '/api/invoice/fpzf': withDevice(discard),
    '/api/invoice/discard': withDevice((device, asked) => {
      // Looked up before voiding so that the reply can carry the record. It is the same object
      // that discard changes, so it already shows status 5.
      const invoice = findInvoice(device, asked)
      // A serial number that fits nothing must stop here: discard would otherwise go on to the
      // blank invoices. Without a serial number the request may well mean a blank one.
      if (asked.fpqqlsh && !invoice) return { ...done, data: null }
      const reply = discard(device, asked)
      return reply.code ? reply : { ...reply, data: invoice }
    }),

    // Buyers
    '/api/invoice/enterprise/title': ({ key }) => ({
      CODE: 200,
      ENTERPRISES: COMPANIES.filter(({ ENTNAME }) => ENTNAME.includes(key)),
    }),
    '/api/invoice/recent/account': withDevice((device, { ghdwsbh }) => ({
      ...done,
      result: invoicesOf(device).filter((it) => it.ghdwsbh === ghdwsbh),
    })),
    '/api/invoice/recent/merchants': withDevice((device) => ({
      ...done,
      result: invoicesOf(device)
        .filter(({ ghdwsbh }, at, all) => ghdwsbh && all.findIndex((it) => it.ghdwsbh === ghdwsbh) === at)
        .map(({ ghdwmc, ghdwsbh }) => ({ ghdwmc, ghdwsbh })),
    })),
    '/api/invoice/scantitle'({ content }) {
      // The scanned text may hold more than the company; its name or its tax number anywhere
      // inside is enough.
      const company = COMPANIES.find(
        ({ ENTNAME, CREDITCODE }) => content.includes(ENTNAME) || content.includes(CREDITCODE),
      )
      if (!company) return refused('解析二维码信息失败')
      // The same address and bank are given for whichever company was found.
      const address = { addr: '宁波市江北区人民路 132 号', phone: '0574-87000021' }
      const bank = { bank_type: '宁波银行江北支行', bank_no: '24010122000345678' }
      return { ...done, data: { title: company.ENTNAME, tax_no: company.CREDITCODE, ...address, ...bank } }
    },
    '/api/invoice/fpcy'({ qrcode }) {
      // The code is a list separated by commas whose third and fourth values are the invoice code
      // and number: "a,b,c,d" searches for code c and number d. There is no serial number, so both
      // have to fit.
      const [, , fpdm, fphm] = qrcode.split(',')
      const found = search({ fpdm, fphm })
      return found ? { ...done, ...officialRecord(found.device, found.invoice) } : refused('查无此票')
    },

    // Stock, disk binding and seller data
    '/api/invoice/gpxxcx': withDevice((device, { fplxdm }) => ({
      ...done,
      data: { zsyfs: blanksLeft(device, fplxdm) },
    })),
    '/api/invoice/skp/bind': () => done,
    '/api/invoice/qyxx/add': withDevice((device, record) => {
      // Saving again replaces the whole record, but the identifier stays the same because it comes
      // from the device: 661811300101 gives QY661811300101.
      device.counter = { ...record, qykpm: `QY${device.skph}` }
      return { code: '0', qykpm: device.counter.qykpm }
    }),
    '/api/microsrv/invoice/qyxz': (asked) => ({ ...done, data: { xsl: taxDevices.find(asked)?.xsl ?? 0 } }),
    '/api/microsrv/invoice/issms': () => ({ ...done, data: { sms_on_off: 1 } }),
    '/api/invoice/preferentialpolicy/get': () => ({ ...done, data: POLICIES }),
    '/api/invoice/commoditycode/get': ({ pid }) => ({ ...done, data: catalogue(pid) }),
    '/api/invoice/commodity/znfm': ({ spmc }) => ({ ...done, data: proposedCodes(spmc) }),
    '/api/invoice/updateStoreInvoiceSetting'(setting) {
      // Stored as it comes. A store that has saved nothing reads back a JSON text with a null
      // `bm`.
      storeSettings.set(settingOf(setting), setting.value)
      return done
    },
    '/api/invoice/queryStoreInvoiceSetting': (setting) => ({
      ...done,
      result: { value: storeSettings.get(settingOf(setting)) ?? '{"bm":null}' },
    }),

    // Repair and data reports
    '/api/invoice/patch': withDevice(repair),
    '/api/invoice/nb/patch': withDevice(repair),
    '/api/invoice/data/report': withDevice(() => done),
  }
}
