/*
 * Turns the answer to an upload status query into table rows and three counts, and both of these
 * into labelled facts for display. `readUploadStatus` builds the rows first, because the counts
 * are taken from them wherever the answer brings no usable count of its own. `rowFacts` and
 * `countFacts` then format what it returned. The platform check affects the issue time, the total
 * and which facts appear.
 */
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { asList } from '@/services/backend/asList'
import { isVaziPlat, type Code } from '@/session/user'
import { formDate } from '@/ui/dates'
import type { Fact } from '@/ui/Facts.vue'
import { textOf } from '@/ui/text'

/** One invoice, with whether the tax office has it and has verified its signature. */
export interface UploadRow {
  fpdm: string
  fphm: string
  kprq: string
  scbz: string
  scbzStr: string
  yqbzStr: string
}

export interface UploadCounts {
  uploadSuccess: Code
  uploadError: Code
  uploadTotal: Code
}

export const [UPLOADED, NOT_UPLOADED] = ['1', '0']

const UPLOAD_TEXTS: Record<string, string> = { [NOT_UPLOADED]: '未上传', [UPLOADED]: '已上传' }
const SIGNATURE_TEXTS: Record<string, string> = { 0: '验签失败/未验签', 1: '验签成功' }

/**
 * The first eight digits are the day and the next six the time, so 130509 in that place becomes
 * 13:05:09. With fewer digits the day stands alone, and text that doesn't start with eight digits
 * comes back unchanged.
 */
function issueTime(digits: string): string {
  const time = /^\d{8}(\d\d)(\d\d)(\d\d)/.exec(digits)?.slice(1).join(':')
  const day = /^\d{8}/.test(digits) ? formDate(digits) : digits
  return time && !isVaziPlat() ? `${day} ${time}` : day
}

export function readUploadStatus(
  { returndata }: XmlElement,
  isJson: boolean,
): { rows: UploadRow[]; counts: UploadCounts } {
  const rows = asList(returndata?.fpxx?.group).map((row) => ({
    fpdm: textOf(row.fpdm),
    fphm: textOf(row.fphm),
    kprq: issueTime(textOf(row.kprq)),
    scbz: textOf(row.scbz),
    scbzStr: UPLOAD_TEXTS[textOf(row.scbz)] ?? (isJson ? '未知' : ''),
    yqbzStr: SIGNATURE_TEXTS[textOf(row.yqbz)] ?? '',
  }))
  // A row whose flag is neither code enters neither count: the flags 1, 0 and 2 give one uploaded
  // and one not uploaded.
  const count = (flag: string) => rows.filter(({ scbz }) => scbz === flag).length
  const [uploadSuccess, notUploaded] = [count(UPLOADED), count(NOT_UPLOADED)]
  // Just a JSON answer with nothing but digits here counts. "0" gives 0, which `??` keeps, while
  // an absent or blank value gives undefined and falls back to the counted rows.
  const wscfpzs = isJson && /^\d+$/.test(textOf(returndata?.wscfpzs)) ? Number(returndata.wscfpzs) : undefined
  const uploadError = wscfpzs ?? notUploaded
  // Platform 11 shows no count of uploaded invoices, and its own count stands for the total.
  const uploadTotal = (isVaziPlat() ? wscfpzs : undefined) ?? uploadSuccess + uploadError
  return { rows, counts: { uploadSuccess, uploadError, uploadTotal } }
}

export const rowFacts = (row: UploadRow): (Fact | false)[] => [
  { label: '发票代码', value: row.fpdm, missing: '' },
  { label: '发票号码', value: row.fphm, missing: '' },
  { label: '开票日期', value: row.kprq, missing: '' },
  { label: '上传标志', value: row.scbzStr, missing: '' },
  !isVaziPlat() && { label: '验签标志', value: row.yqbzStr, missing: '' },
]

/**
 * Without counts the facts keep their labels and have an undefined value. A count of 0 still shows
 * as "0张", since the object is tested and not the number.
 */
export function countFacts(counts: UploadCounts | undefined): (Fact | false)[] {
  const fact = (label: string, name: keyof UploadCounts) => ({
    label,
    value: counts && `${counts[name]}张`,
    missing: '',
    strong: true,
  })
  return [
    !isVaziPlat() && fact('已上传发票', 'uploadSuccess'),
    fact('未上传发票', 'uploadError'),
    fact('合计发票', 'uploadTotal'),
  ]
}
