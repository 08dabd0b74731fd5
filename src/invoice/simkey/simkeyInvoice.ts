import { CommonTools } from '@/services/CommonTools'
import type { Code } from '@/session/user'
import { askText } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { askSimkey, isOnlyTransInvoice, simkeyParam } from './simkey'

/** The payment that the invoice home was opened for, if any. */
interface Payment {
  item?: Code | null
  order_no?: string | null
}

const isAmount = (text: string) => /^\d+(\.\d{1,2})?$/.test(text) && Number(text) > 0

const askAmount = () =>
  askText(
    '请输入有效金额，小数不超过2位',
    {
      placeholder: '0.00',
      isAmount: true,
      inputmode: 'decimal',
      formatter: CommonTools.checkNumInput,
      check: (text) => (isAmount(text) ? undefined : '请输入有效金额'),
      closesOutside: true,
    },
    { title: '请输入开票金额:', ok: '确认', personal: true },
  )

const simKeyRequestInvoice = (paymoney: Code, orderId: string | null) =>
  askSimkey('switchSimkeyInvoice', simkeyParam({ paymoney, orderId, dozudedovided: '' }), {
    printsLater: true,
    log: { title: 'SimKey发票请求开具失败', scene: 'NaviInvoiceCtrl' },
  })

/** Issues on the SIM-key device, for the payment or for an amount that the user enters. One invoice at a time. */
export const simkeyInvoice = once(async ({ item, order_no }: Payment) => {
  const paymoney = item ?? (isOnlyTransInvoice() ? CommonTools.showPopup('请收款后，再开票') : await askAmount())
  if (paymoney !== undefined) await simKeyRequestInvoice(paymoney, order_no ?? null)
})
