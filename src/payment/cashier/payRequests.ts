/*
 * Builds plain objects from a Sale snapshot: two envelopes for payment requests and one record of
 * a cash payment. Nothing is sent here. Both envelopes join the sale's data, passed through
 * addValueWhenEmployee, with signing parameters and service addresses, and they carry different
 * tranCode values.
 */
import { RequestSrvData } from '@/services/backend/RequestSrvData'
import { addValueWhenEmployee } from '../addValueWhenEmployee'
import type { Sale } from './sale'

/** The wallet that a customer's pay code belongs to: "1" Alipay, "2" WeChat. */
export const walletOfCode = (code: string) => (code.startsWith('28') ? '1' : /^1[0-5]/.test(code) ? '2' : undefined)

/** The native side fills the empty fields when it signs the request. */
const encryptParams = ({ cooperator }: Sale, tranCode: string) => ({
  encryptData: '',
  deviceNo: '',
  encryptKey: '',
  signData: '',
  reqMsgId: '',
  cooperator,
  tranCode,
  callback: '',
})

const walletFields = ({ srcAmt, unionMerchantId }: Sale) => ({
  srcAmt,
  unionMerchantId,
  operatorId: '',
  unionStoreId: '',
  merchantInput: '',
  source: '4',
  'User-Agent': '',
})

/**
 * Only the code's first digits choose walletType: 28… gives '1', 13… gives '2', and 30… leaves it
 * undefined without refusing the code.
 */
export const scanEnvelope = (sale: Sale, qrcode: string) => ({
  data: addValueWhenEmployee({
    unionOrderId: sale.unionOrderId,
    walletType: walletOfCode(qrcode),
    bizOrderNumber: '',
    qrcode,
    goods_desc: '消费',
    ...walletFields(sale),
    discount_way: '0',
    membership_discount: '0',
    operatorName: '',
    memberId: '',
    cooperator: sale.cooperator,
    memo: sale.memo,
  }),
  encryptParams: encryptParams(sale, 'KVZF003'),
  payUrl: RequestSrvData.getUrl('PAY_UNION_URL'),
  payQueryUrl: RequestSrvData.getUrl('PAY_QUERY_URL'),
})

export const qrCodeEnvelope = (sale: Sale) => ({
  data: addValueWhenEmployee({
    unionOrderId: sale.unionOrderId,
    bizOrderNumber: '',
    ...walletFields(sale),
    operatorName: '',
    merchantid: sale.cooperator,
    cooperator: sale.cooperator,
    notifyUrl: '',
    memo: sale.memo,
    discount_way: '0',
  }),
  encryptParams: encryptParams(sale, 'KVZF010'),
  qrcodeUrl: RequestSrvData.getUrl('PAY_QR_CODE'),
  payQueryUrl: RequestSrvData.getUrl('PAY_QUERY_URL'),
})

/**
 * The device id and the current milliseconds form bizOrderNumber, so each later call gives another
 * number for the same sale. Build the record once per payment and reuse it wherever that payment
 * is meant.
 */
export const cashRecord = ({ unionOrderId, unionMerchantId, srcAmt, memo }: Sale, deviceId: string) => ({
  unionOrderId,
  walletType: '4',
  source: '4',
  bizOrderNumber: `${deviceId}${Date.now()}`,
  merchantInput: deviceId,
  korvelposplat: '',
  device_id: deviceId,
  outMerchantId: '',
  txnStatus: 's',
  discount_way: '0',
  unionMerchantId,
  membership_discount: '',
  srcAmt,
  memo,
})
