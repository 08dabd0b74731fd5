/*
 * Simulates the agreement by which a merchant's service fee is charged to a bank card. One address
 * sends the code, opens, closes and switches automatic charging, told apart by `action`; opening
 * needs a code sent before. Agreements live in a map as long as these routes do, and merchantInfo
 * reads them back, while the payments are made up anew for each request.
 */
import type { Fields } from './fields.ts'
import { smsCodes } from './smsCodes.ts'
import type { Subject } from './subject.ts'
import { moment, written } from './taxDevice/dates.ts'

const INSTITUTIONS = [
  { value: 3301, text: '宁波税控服务中心' },
  { value: 3302, text: '杭州税控服务中心' },
]

const refused = (errmsg: string) => ({ code: 1, errmsg })

/** One fee a year, the newest still unpaid. */
const payments = () =>
  ['p', 's', 's'].map((status, years) => {
    // `years` is the index, so the three dates lie 3, 368 and 733 days back.
    const date = new Date(Date.now() - (3 + years * 365) * 86_400_000)
    return {
      transactionId: `FW${moment(date)}`,
      orgnization: { name: INSTITUTIONS[0]!.text },
      account: '周海',
      bankCard: '6222 **** **** 0128',
      orderTime: written(date),
      amt: '280.00',
      status,
    }
  })

/** The agreement by which the tax service fee is paid, and the payments. */
export const serviceFee: Subject = (_shop, tell) => {
  const codes = smsCodes(tell)
  /** By the merchant's id. */
  const agreements = new Map<string, Fields>()

  function open({ userid, orgId, account, cardno, mobile_no, idcard, smscode }: Fields) {
    // Checked before the code is taken, so a refusal here doesn't use the code up. A closed
    // agreement has status 0 and may be opened again.
    if (agreements.get(userid)?.status === 1) return refused('协议已开通')
    if (!codes.take('serviceFee', mobile_no, smscode)) return refused('验证码错误或已失效')
    const numbers = { protocolNo: `XY${moment()}`, mchntSsn: `${moment()}01` }
    const payer = { userId: userid, account, cardno, mobileNo: mobile_no, idcard }
    agreements.set(userid, { status: 1, orgid: Number(orgId), ...payer, ...numbers, autoCharge: 0 })
    return { code: 0 }
  }

  return {
    '/api/payAgreement/merchantInfo': ({ merchantId }) => ({
      code: 0,
      orgList: INSTITUTIONS,
      userinfo: agreements.get(merchantId) ?? {},
    }),
    '/api/payAgreement/signAutoPay'(asked) {
      const { action, userid, mobile_no, auto_charge } = asked
      if (!action) return open(asked)
      if (action === 'sendsms')
        return /^1\d{10}$/.test(mobile_no) ? codes.send('serviceFee', mobile_no) : refused('手机号格式不正确')
      const agreement = agreements.get(userid)
      if (agreement?.status !== 1) return refused('协议尚未开通')
      // Changes the stored record in place. Closing keeps the payer's details, so merchantInfo
      // still returns them, with status 0.
      Object.assign(agreement, action === 'close' ? { status: 0, autoCharge: 0 } : { autoCharge: Number(auto_charge) })
      return { code: 0 }
    },
    '/api/payAgreement/autoPayTrans': () => ({ code: 0, result: { rows: payments() } }),
  }
}
