import type { Subject } from './backend.ts'

/** Which services a merchant has opened. */
export const serviceStatus: Subject = () => ({
  '/api/bizApp/getMerchantStatus': () => ({
    code: 0,
    result: {
      ticket: { status: 2, statusDic: '已开通' },
      third: { status: 2, statusDic: '已开通' },
      pay: { status: 6, statusStr: '已开通' },
    },
  }),
})
