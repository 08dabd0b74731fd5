/*
 * Simulates applying online for blank invoices. FPSL records an application with a deadline; no
 * timer runs, and the queries FPSLZTCX and FPLGXXTBCX call `decide`, which settles what is due. A
 * grant puts a batch into `bought`, and FPWSGPLR enters it into the device by adding it to
 * `blanks`. Status clzt goes from '0' to '1' when granted or '2' when failed.
 */
import type { Fields } from '../fields.ts'
import { day, moment } from './dates.ts'
import type { TaxDevice } from './device.ts'
import { refuse, type Documents } from './documents.ts'
import { TRIGGERS } from './triggers.ts'

/** How long the tax office takes to decide. */
const DECISION_MS = 8000

const FAILED = { clzt: '2', clxx: '申领失败：超出月领用量' }

/** One that was granted and one that failed, some days ago. */
export function earlierApplications(): Fields[] {
  const made = (daysAgo: number, slsl: string) => {
    const date = new Date(Date.now() - daysAgo * 86_400_000)
    return { slxh: `${day(date)}0001`, slsj: moment(date), clsj: moment(date), slsl, fplxdm: '026' }
  }
  // Two ranges of 25 and 15 make up the 40 applied for.
  const group = [
    { fpdm: '033002300016', qshm: '80140001', zzhm: '80140025', fs: '25' },
    { fpdm: '033002300016', qshm: '80140101', zzhm: '80140115', fs: '15' },
  ]
  return [
    { ...made(5, '40'), clzt: '1', clxx: '申领成功', sljgmx: { group } },
    { ...made(2, '50'), ...FAILED },
  ]
}

/** Decides the applications whose time has come. The granted invoices then wait to be entered. */
function decide({ applications, bought, blanks }: TaxDevice): void {
  for (const [at, application] of applications.entries()) {
    const { pending, fplxdm, slsl } = application
    // Skips what is settled already or not yet due.
    if (!pending || pending.until > Date.now()) continue
    // Clearing `pending` keeps an application from being settled twice. The time noted is the
    // deadline, not the moment of the query that noticed it.
    Object.assign(application, { pending: undefined, clsj: moment(new Date(pending.until)) }, pending.fails && FAILED)
    if (pending.fails) continue
    // Each position in the list has its own thousand numbers. The third application (at = 2), for
    // 20 invoices, gets 80162001 to 80162020; beyond 1000 invoices ranges could overlap.
    const from = 80160001 + at * 1000
    const [qshm, zzhm, fs] = [from, from + Number(slsl) - 1, Number(slsl)].map(String)
    const fpdm = blanks.find((it) => it.fplxdm === fplxdm)?.fpdm
    Object.assign(application, { clzt: '1', clxx: '申领成功', sljgmx: { group: { fpdm, qshm, zzhm, fs } } })
    bought.push({ fplx_dm: fplxdm, fpdm, fphm_q: qshm, fphm_z: zzhm, fs, gpzt: '0' })
  }
}

/** Blank invoices that are applied for online, bought, and entered into the device. */
export const applicationDocuments: Documents = {
  FPSLZTCX(device, { fplxdm, slqssj, sljzsj, slxh, clzt }) {
    decide(device)
    // These three values stand for no serial number, so they match any.
    const anySerial = ['', '0', 'undefined'].includes(slxh)
    const found = device.applications.filter((it) => {
      const date = it.slsj.slice(0, 8)
      const isMeant = it.fplxdm === fplxdm && it.clzt === clzt && (anySerial || it.slxh === slxh)
      // Dates are compared as text, and both end days count.
      return isMeant && date >= slqssj && date <= sljzsj
    })
    // `pending` is blanked in a copy, so the stored application keeps its deadline.
    return { slxx: { _count: found.length, group: found.map((it) => ({ ...it, pending: undefined })) } }
  },
  JBRCX: () => ({
    group: [
      { jbrxm: '陈晨', zjlx: '201', zjhm: '330203198805120017' },
      { jbrxm: '李小雨', zjlx: '201', zjhm: '330203199609230029' },
    ],
  }),
  FPSLZBXXCX: ({ nsrsbh, skph }) => ({
    nsrsbh,
    jqbh: skph,
    sjrxx: '',
    pzhdxx: { group: { fplxdm: '026', fpzldm: '11', fpzlmc: '增值税电子普通发票', mcfpxe: '50' } },
  }),
  FPSL({ applications }, { fplxdm, slsl, slsj, slsm }) {
    // Digits only, and not all zeros: '0020' passes, '0' and '1.5' don't.
    if (!/^0*[1-9]\d*$/.test(slsl)) return refuse('申领数量有误')
    const slxh = `${day()}${String(applications.length + 1).padStart(4, '0')}`
    // The outcome is fixed at once by the reason given, but shows only after the deadline.
    const pending = { until: Date.now() + DECISION_MS, fails: slsm === TRIGGERS.refused }
    applications.push({ slxh, slsj, slsl, fplxdm, clzt: '0', clsj: '', clxx: '申领中', pending })
    return { slxh }
  },
  FPLGXXTBCX(device) {
    decide(device)
    return device.bought.length ? { fpxl: { group: device.bought } } : {}
  },
  FPWSGPLR({ bought, blanks }, { fpxl }) {
    const { fpdm, fphm_q } = fpxl.group
    // Asking for gpzt '0' lets a batch be entered only once.
    const batch = bought.find((it) => it.fpdm === fpdm && it.fphm_q === fphm_q && it.gpzt === '0')
    if (!batch) return refuse('该发票段不存在或已录入')
    batch.gpzt = '2'
    // The numbers were text in the batch; here they become numbers, with both ends included.
    blanks.push({ fplxdm: batch.fplx_dm, fpdm, next: Number(fphm_q), last: Number(batch.fphm_z) })
    return {}
  },
}
