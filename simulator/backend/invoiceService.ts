/*
 * Answers the requests around applying for the invoice service, from the status and the contact of
 * a province to the taxpayer id and the registration. The handlers share the accounts and tax
 * devices of the shop. Registration finds the account by its taxpayer id, so the id has to be set
 * before it. It then hands `setStatus` the same 'ticket' service that the status request asks
 * `statusOf` about.
 */
import { merchantAccount } from './merchantData.ts'
import { setStatus, statusOf } from './serviceStatus.ts'
import type { Account } from './shop.ts'
import type { Answer, Subject } from './subject.ts'
import { merchantOf } from './taxDevice/device.ts'

export const REFUSED_TAXPAYER_ID = '91330200MA2TAKEN0X'

const NO_MERCHANT = { code: 1, des: '商户不存在' }
const CONTACTS: Record<string, unknown> = { 33: { name: '周工', landline: '0574-00000041', tel: '13900000041' } }

/**
 * Once merchant_info exists, the id is read from there and a nsrsbh on the record itself no longer
 * counts.
 */
const taxpayerIdOf = ({ record }: Account) => (record.merchant_info ?? record).nsrsbh

/** Applying for the invoice service. */
export const invoiceService: Subject = ({ accounts, taxDevices }) => {
  /** The merchant's employees and the tax device carry the id as well. */
  function setTaxpayerId(merchantId: string, nsrsbh: string): void {
    for (const { record } of accounts.filter((account) => merchantOf(account) === merchantId))
      if (record.merchant_info) record.merchant_info = { ...record.merchant_info, nsrsbh }
    const device = taxDevices.find({ merchantId })!
    for (const holder of [device, ...device.terminals]) holder.nsrsbh = nsrsbh
    device.names.push(nsrsbh)
  }

  // Both update paths do the same and differ only in the field that carries the id, which the
  // computed key picks out.
  const takesTaxpayerId =
    (field: string): Answer =>
    ({ merchantId, [field]: id }) => {
      if (!merchantAccount(accounts, merchantId)) return NO_MERCHANT
      // The merchant's own accounts, employees included, do not count, so sending its present id
      // again succeeds.
      const isTaken = accounts.some((other) => taxpayerIdOf(other) === id && merchantOf(other) !== merchantId)
      if (isTaken || id === REFUSED_TAXPAYER_ID) return { code: 1, des: '该纳税人识别号已被其他商户使用' }
      setTaxpayerId(merchantId, id)
      return { code: 0 }
    }

  return {
    '/api/merchant/app/qd/invoice/status'({ merchantArr }) {
      const account = merchantAccount(accounts, merchantArr?.[0])
      if (!account) return NO_MERCHANT
      const { status, caption } = statusOf(account, 'ticket')
      return { code: 0, result: { invoiceStatusValue: status, invoiceStatusStr: caption } }
    },
    '/api/user/getQDcontacts': ({ province }) =>
      province in CONTACTS ? { code: 0, result: CONTACTS[province] } : { code: 1, des: '该省份暂无服务人员' },
    '/api/user/invoiceBiz/updatemng': takesTaxpayerId('taxpayerId'),
    '/api/user/update/merchant/nsrsbh': takesTaxpayerId('nsrsbh'),
    '/api/invoiceBind/invoice/register/app'({ nsrsbh }) {
      const account = accounts.find((account) => taxpayerIdOf(account) === nsrsbh)
      if (!account) return NO_MERCHANT
      setStatus(account, 'ticket', 2)
      return { code: 0 }
    },
  }
}
