import { LocalStore } from '@/platform/LocalStore'
import { always, ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { askConfirm } from '@/ui/popups'
import { askTransRecord } from '../askTransRecord'
import { afterLostPayment, afterPayment, showResult } from './afterPayment'
import { cashRecord } from './payRequests'
import { checkAmount, checkRemarkEmoji, checkService, currentSale } from './sale'

const isRecorded = async (bizOrderNumber: string) =>
  (await askTransRecord(bizOrderNumber, { wanted: always })).outcome === 'done'

export async function payInCash(): Promise<void> {
  const sale = currentSale()
  if (checkRemarkEmoji() || !checkAmount(sale)) return
  if (LocalStore.get('PLAT') !== 'HTML' && !checkService(sale)) return
  const record = cashRecord(sale, LocalStore.get('uuid', ''))
  if (!(await askConfirm('是否确认现金收款', { personal: true }))) return

  const { outcome } = await ask(AccountCenter.addCashPay(record), { wanted: always })
  if (outcome === 'refused') void showResult(sale, '收款失败')
  else if (outcome === 'done' || (await isRecorded(record.bizOrderNumber)))
    afterPayment(sale, record, () => showResult(sale, '收款成功'))
  else afterLostPayment(sale)
}
