/*
 * Makes up the applications that the tax office handles, lists them, and accepts photos for them.
 * The functions work on one array of records: the first fills it, the list reads it, and
 * createInvoice changes a record in place or puts a new one in front, which keeps the newest
 * first.
 */
import type { Fields } from './fields.ts'
import type { Account } from './shop.ts'
import type { Subject } from './subject.ts'
import { day, written } from './taxDevice/dates.ts'

const PHOTO = '/storage/application.svg'
/**
 * Together 31 records for a merchant, more than the list's default page of 10.
 */
const [TODAY, EARLIER] = [25, 6]
const [UPLOADED, REJECTED] = [301, 303]

const delivery = (status: number) => ({
  status,
  fee: '8.00',
  receiverContacts: '周宁',
  receiverPhone: '13900000051',
  address: '宁波市江北区人民路 132 号',
})

/**
 * Records take these in turn, so numbers 0, 8, 16 and 24 are rejected. The fields are spread last
 * and replace the default delivery and photo. Status 4 occurs as a number and as text, so readers
 * must cope with both.
 */
const KINDS: Fields[] = [
  { status: REJECTED, errmsg: '附件模糊，请重新拍照' },
  { status: 4, delivery: delivery(1) },
  { status: UPLOADED },
  { status: 1, errmsg: '购货单位识别号有误' },
  { status: 0, delivery: delivery(0), invoiceImg: '' },
  { status: 302 },
  { status: '4', delivery: delivery(4) },
  { status: 4, invoiceImg: '' },
]

const serialOf = (date: Date, number: number) => `SQ${day(date)}${String(number).padStart(4, '0')}`

/** The applications of the merchants whom the tax office serves, the newest first. */
export function firstTaxOfficeRecords(accounts: Account[]): Fields[] {
  const now = Date.now()
  // setHours returns the time of midnight in milliseconds.
  const sinceMidnight = now - new Date(now).setHours(0, 0, 0, 0)
  const served = accounts.filter(({ record }) => record.tag === 'taxOffice')
  return served.flatMap(({ record }, merchant) =>
    Array.from({ length: TODAY + EARLIER }, (_, at) => {
      // Today's records are spread between now and midnight, so none slips into yesterday: at
      // 10:00, record 5 is dated 08:00. Records 25 to 30 lie one to six days back.
      const date = new Date(now - (at < TODAY ? (sinceMidnight * at) / TODAY : (at - TODAY + 1) * 86_400_000))
      // Serial numbers fall as the records get older: the first merchant's run from 31 down to 1,
      // the second's from 131 to 101.
      return {
        unionMerchantId: String(record.merchantId),
        fpqqlsh: serialOf(date, 100 * merchant + TODAY + EARLIER - at),
        invoiceDate: written(date),
        invoiceImg: `${PHOTO}?number=0`,
        delivery: null,
        ...KINDS[at % KINDS.length],
      }
    }),
  )
}

/** What the invoice list answers for `tax_mark` 1: one record by its serial number, or a merchant's newest. */
export function listTaxOfficeRecords(records: Fields[], asked: Fields) {
  const { fpqqlsh, unionMerchantId, createTime_start, createTime_end, pagesize = 10 } = asked
  const found = records.filter((it) => {
    // A serial number decides alone; merchant and dates are then ignored.
    if (fpqqlsh) return it.fpqqlsh === fpqqlsh
    // Compared as text, so the bounds must have the same form as these ten characters.
    const date = it.invoiceDate.slice(0, 10)
    return it.unionMerchantId === unionMerchantId && date >= createTime_start && date <= createTime_end
  })
  // count covers all matches, even those cut from the page.
  return { code: 0, result: { count: found.length, list: found.slice(0, Number(pagesize)) } }
}

const photo = (number: number) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 150 220"><rect width="150" height="220" fill="#cbd2dd"/><text x="75" y="116" font-size="18" text-anchor="middle">${number ? `新照片 ${number}` : '申请单照片'}</text></svg>`

/** Photos of paper documents for the tax office's applications. */
export const applicationPhotos: Subject = ({ taxOfficeRecords: records }) => {
  // Gives each uploaded photo its own number and so a different picture, starting at 1; number 0
  // is the application's first photo.
  let uploads = 0
  return {
    [PHOTO]: ({ number }) => new Response(photo(Number(number)), { headers: { 'Content-Type': 'image/svg+xml' } }),
    '/api/posPlat/images': () => ({ code: '0', imgUrl: `${PHOTO}?number=${++uploads}` }),
    '/api/posPlat/createInvoice'({ unionMerchantId, fpqqlsh, invoiceImg }) {
      if (!invoiceImg) return { code: 1, des: '缺少附件' }
      const attached = { invoiceImg, status: UPLOADED, errmsg: '' }
      const record = records.find((it) => it.fpqqlsh === fpqqlsh)
      // New serials start above the made-up ones: with 31 records the next number is 1031, and it
      // grows with the array.
      const serial = fpqqlsh ?? serialOf(new Date(), 1000 + records.length)
      if (record) Object.assign(record, attached)
      else records.unshift({ unionMerchantId, fpqqlsh: serial, invoiceDate: written(), ...attached })
      return { code: 0 }
    },
  }
}
