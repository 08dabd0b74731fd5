import { day, moment } from './dates.ts'
import { refuse, type Documents } from './documents.ts'

/** Blank invoices that are applied for online, bought, and entered into the device. */
export const applicationDocuments: Documents = {
  FPSLZTCX({ applications }, { fplxdm, slqssj, sljzsj, clzt }) {
    const found = applications.filter((it) => {
      const date = it.slsj.slice(0, 8)
      return it.fplxdm === fplxdm && it.clzt === clzt && date >= slqssj && date <= sljzsj
    })
    return { slxx: { _count: found.length, group: found } }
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
  /** The tax office grants an application at once, and the invoices wait to be entered. */
  FPSL({ applications, bought, blanks }, { fplxdm, slsl, slsj }) {
    const [count, from] = [Number(slsl), 80160001 + applications.length * 1000]
    if (!count) return refuse('申领数量有误')
    const slxh = `${day()}${String(applications.length + 1).padStart(4, '0')}`
    const numbers = { qshm: String(from), zzhm: String(from + count - 1), fs: String(count) }
    const done = { clzt: '1', clsj: moment(), clxx: '申领成功' }
    const fpdm = blanks.find((it) => it.fplxdm === fplxdm)?.fpdm
    const sljgmx = { group: { fpdm, ...numbers } }
    applications.push({ slxh, slsj, slsl, fplxdm, ...done, sljgmx })
    const { qshm: fphm_q, zzhm: fphm_z, fs } = numbers
    bought.push({ fplx_dm: fplxdm, fpdm, fphm_q, fphm_z, fs, gpzt: '0' })
    return { slxh }
  },
  FPLGXXTBCX: ({ bought }) => (bought.length ? { fpxl: { group: bought } } : {}),
  FPWSGPLR({ bought, blanks }, { fpxl }) {
    const { fpdm, fphm_q } = fpxl.group
    const batch = bought.find((it) => it.fpdm === fpdm && it.fphm_q === fphm_q && it.gpzt === '0')
    if (!batch) return refuse('该发票段不存在或已录入')
    batch.gpzt = '2'
    blanks.push({ fplxdm: batch.fplx_dm, fpdm, next: Number(fphm_q), last: Number(batch.fphm_z) })
    return {}
  },
}
