/*
 * Keeps merchants' payment registrations in memory, one for each gateway, and answers the requests
 * that fill them in step by step. A registration starts at status 1 when the basic form is saved,
 * goes to 2 with the settlement data and to 5 when it is submitted. From then on it is locked, so
 * the changing requests first check that it exists and is still open. A merchant whose payment
 * service is already at status 6 gets a ready-made registration with gateway 6 instead. Submitting
 * also writes the status to the account, where other services can read it.
 */
import type { Fields } from '../../fields.ts'
import { merchantAccount } from '../../merchantData.ts'
import { statusOf } from '../../serviceStatus.ts'
import type { Account } from '../../shop.ts'
import type { Subject } from '../../subject.ts'
import { savedCategory } from './lookups.ts'
import { SCHEMAS } from './schemas.ts'

const STATUS_NAMES: Record<number, string> = { 1: '待填写账户信息', 2: '待上传图片', 5: '审核中', 6: '已开通' }
/**
 * Both a status and a threshold: 5 and 6 lock a registration, while 1 and 2 leave it open to
 * changes.
 */
const SUBMITTED = 5
const NO_REGISTRATION = { code: 10001, errmsg: '未查到进件信息' }
const LOCKED = { code: 1, errmsg: '进件已提交，不能修改' }
/** What a request carries beside the form. */
const NOT_SAVED = /^(app[A-Z]\w*|token|patchVersion|orgid|userPhone|gateWay|unionMerchantId|marketingId)$/

/** A merchant's registration with one gateway. */
interface Registration {
  status: number
  merchant: Fields
  /** By `apiCode`. */
  settlements: Record<string, Fields>
  images: { imageType: string; imageId: string; imageRoute: string; imageExtension: string }[]
}

function picture(imageType: string, number: number) {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><rect width="400" height="300" fill="#cbd2dd"/><text x="200" y="165" font-size="40" text-anchor="middle">照片 ${number}</text></svg>`
  // The drawing has to be percent-encoded, because the # of its colour would otherwise end the
  // data URL there.
  const imageRoute = `data:image/svg+xml,${encodeURIComponent(drawing)}`
  return { imageType, imageId: `picture${number}`, imageRoute, imageExtension: 'jpg' }
}

/** What a merchant with an open payment service once submitted to gateway 6. */
function approved({ record }: Account): Registration {
  const name = record.merchant_info?.name ?? record.name
  const account = {
    acctName_public: name,
    account_public: '3901120009000123456',
    headBankCode_public: 'ICBC',
    bankBranchProvinceCode_public: '3300',
    bankBranchCityCode_public: '3320',
    bankBranchCode_public: '102332000002',
  }
  return {
    status: 6,
    merchant: {
      mchntFullName: name,
      mchntName: record.merchant_info?.aliasName ?? name,
      ext3: '2',
      issuerProvinceCode: '33',
      issuerCityCode: '3302',
      issuerAreaCode_foiou: '330203',
      address: '海曙区灵桥路 8 号',
      legalPerson: record.name,
      legalPersonID: '330203198001010011',
      cellPhone: record.phone,
      csNumber: record.phone,
      hasCert: 1,
      bizLicenseCode: record.merchant_info?.nsrsbh ?? record.nsrsbh,
      licIssuingAuthority: '99',
      licPublishDate: '2018-03-01',
      licValidity: '9999-12-31',
      merchantMCCID: 5499,
    },
    settlements: {
      '0005': { ...account, industryId: '203' },
      '0007': { ...account, industryId: '2015091000058486' },
      '0010': account,
      '0011': account,
    },
    images: ['01', '02', '02', '10'].map((type, at) => picture(type, at + 1)),
  }
}

/** Registrations with payment gateways. What was saved comes back. */
export const payRegister: Subject = ({ accounts }) => {
  // Filled on first use, by merchant id and then by gateway.
  const merchants = new Map<string, Record<string, Registration>>()
  // Uploads count on from here, so the first is picture11 and can't share an id with picture1 to
  // picture4 of an approved registration.
  let pictures = 10

  /** By gateway. */
  function registrationsOf(merchantId: string): Record<string, Registration> {
    const account = merchantAccount(accounts, merchantId)
    // Decided once per merchant. Even an empty result is stored, so that registrations added to it
    // later are found again.
    if (!merchants.has(merchantId))
      merchants.set(merchantId, account && statusOf(account, 'pay').status === 6 ? { 6: approved(account) } : {})
    return merchants.get(merchantId)!
  }

  // Wraps a change so that it runs on an existing, unlocked registration only. What the change
  // returns is merged over code 0, so it can add fields or replace the code, as the image upload
  // does with '0'. A change that returns nothing answers with plain code 0.
  const editing = (change: (registration: Registration, fields: Fields) => object | void) => (fields: Fields) => {
    const registration = registrationsOf(fields.unionMerchantId)[fields.gateWay]
    if (!registration) return NO_REGISTRATION
    return registration.status >= SUBMITTED ? LOCKED : { code: 0, ...change(registration, fields) }
  }

  function submit(registration: Registration, merchantId: string): void {
    registration.status = SUBMITTED
    const account = merchantAccount(accounts, merchantId)
    // An open service stays at 6 when its merchant registers with a further gateway. Otherwise the
    // copies keep the account's other statuses and replace pay alone.
    if (account && statusOf(account, 'pay').status !== 6)
      account.merchant = { ...account.merchant, statuses: { ...account.merchant?.statuses, pay: SUBMITTED } }
  }

  // Three form fields are stored under the names that the detail answer uses: name as
  // mchntFullName, sname as mchntName, contactCellPhone as cellPhone. The record is replaced
  // whole, so a field left out of the form is gone afterwards.
  const saveBaseInfo = editing((registration, { name, sname, contactCellPhone, ...fields }) => {
    const saved = Object.fromEntries(Object.entries(fields).filter(([id]) => !NOT_SAVED.test(id)))
    registration.merchant = { ...saved, mchntFullName: name, mchntName: sname, cellPhone: contactCellPhone }
  })

  return {
    '/api/payRegister/fields': ({ gateWay }) =>
      SCHEMAS[gateWay] ? { code: 0, ...SCHEMAS[gateWay] } : { code: 1, errmsg: '支付通道不存在' },

    '/api/payRegister/detail'({ unionMerchantId, gateWay }) {
      const registrations = registrationsOf(unionMerchantId)
      // Lists every gateway the merchant has registered with, not just the one asked for. Object
      // keys are strings, hence the conversion back to a number.
      const bankStatus = Object.entries(registrations).map(([id, { status }]) => ({
        bankGateWay: Number(id),
        status,
        statusName: STATUS_NAMES[status],
      }))
      if (!bankStatus.length) return NO_REGISTRATION
      const outMerchantId = `89833020${unionMerchantId}`
      // A merchant has one record, whichever gateway it was first saved for.
      const { merchant } = registrations[gateWay] ?? Object.values(registrations)[0]!
      // Only the merchant's record is borrowed from another gateway. Settlements and images stay
      // empty until this gateway has its own.
      const { settlements = {}, images = [] } = registrations[gateWay] ?? {}
      return {
        code: 0,
        bankStatus,
        merchant: { ...merchant, outMerchantId },
        settlements: Object.entries(settlements).map(([apiCode, entry], at) => {
          // Just these two codes have a category to look up. For '0010' the wallet is undefined,
          // and spreading the undefined category below adds nothing.
          const wallet = apiCode === '0005' ? 'wx' : apiCode === '0007' ? 'zfb' : undefined
          const category = wallet && { categoryinfo: savedCategory(wallet, entry.industryId) }
          // The entry comes first so that the values after it win over saved ones of the same
          // name. Ids follow the position: 700, 701 and so on.
          return { ...entry, id: 700 + at, apiCode, outMerchantId, transRateCode: 'M0038', ...category }
        }),
        images,
      }
    },

    '/api/payRegister/basic'(fields) {
      // The first save creates the registration, without which saveBaseInfo would answer
      // NO_REGISTRATION. A later save keeps the status and settlements already there.
      registrationsOf(fields.unionMerchantId)[fields.gateWay] ??= {
        status: 1,
        merchant: {},
        settlements: {},
        images: [],
      }
      return saveBaseInfo(fields)
    },

    '/api/payRegister/settlement': editing((registration, { data, gateWay, unionMerchantId }) => {
      Object.assign(registration, { settlements: data, status: 2 })
      // Gateway 8 asks for no pictures in its schema, so the settlement data is its last step and
      // submits at once.
      if (gateWay === '8') submit(registration, unionMerchantId)
    }),

    '/api/payRegister/images': editing(({ images }, { type }) => {
      const image = picture(type, ++pictures)
      images.push(image)
      // The path, such as picture11.jpg, is the fileName by which deleteImages finds the picture
      // again.
      return { code: '0', type, path: `${image.imageId}.${image.imageExtension}`, imgUrl: image.imageRoute }
    }),

    '/api/payRegister/deleteImages'({ unionMerchantId, fileName }) {
      // The request names no gateway, so all of the merchant's registrations are searched. The
      // lock is checked on the one that holds the picture, and the others don't matter.
      for (const { images, status } of Object.values(registrationsOf(unionMerchantId))) {
        const at = images.findIndex(({ imageId, imageExtension }) => `${imageId}.${imageExtension}` === fileName)
        if (at < 0) continue
        if (status >= SUBMITTED) return LOCKED
        images.splice(at, 1)
        return { code: 0 }
      }
      return { code: 1, errmsg: '图片不存在' }
    },

    '/api/payRegister/commit': editing((registration, { unionMerchantId, ext1 }) => {
      registration.merchant.ext1 = ext1
      submit(registration, unionMerchantId)
    }),

    '/api/merchant/app/grantTransService': ({ unionMerchantId }) =>
      merchantAccount(accounts, unionMerchantId) ? { code: 0 } : { code: 1, des: '商户不存在' },
  }
}
