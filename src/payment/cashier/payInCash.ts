/*
 * Records a cash payment with the back end once the user has confirmed it. The record is made
 * before the question, and its number serves twice: in the request and, if the answer is lost, to
 * look up whether the payment arrived.
 */
import { LocalStore } from '@/platform/LocalStore'
import { always, ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { isOtherMerchant } from '@/session/user'
import { askConfirm } from '@/ui/popups'
import { askTransRecord } from '../askTransRecord'
import { afterFailedPayment, afterLostPayment, afterPayment, showPaymentResult } from './afterPayment'
import { cashRecord } from './payRequests'
import { checkAmount, checkRemarkEmoji, checkService, type Sale } from './sale'
import { recordAsSent } from './statusLine'

/**
 * Under another merchant the lookup is skipped and false returned, so the result stays unknown.
 */
const isRecorded = async ({ owner }: Sale, bizOrderNumber: string) =>
  !isOtherMerchant(owner) && (await askTransRecord(bizOrderNumber, { wanted: always })).outcome === 'done'

export async function payInCash(sale: Sale): Promise<void> {
  if (checkRemarkEmoji() || !checkAmount(sale)) return
  // On the HTML platform cash doesn't need the service check.
  if (LocalStore.get('PLAT') !== 'HTML' && !checkService(sale)) return
  const record = cashRecord(sale, LocalStore.get('uuid', ''))
  if (!(await askConfirm('是否确认现金收款', { personal: true }))) return

  // Follows the confirmation, so a cancelled question leaves no trace in the status line.
  const sent = recordAsSent(sale)
  const { outcome } = await ask(AccountCenter.addCashPay(record), { wanted: always })
  // A refusal is final and isn't looked up. Any other outcome but done counts as paid only if the
  // record is found.
  if (outcome === 'refused') afterFailedPayment(sent, '收款失败')
  else if (outcome === 'done' || (await isRecorded(sale, record.bizOrderNumber)))
    afterPayment(sent, record, () => showPaymentResult(sale, '收款成功'))
  else afterLostPayment(sent)
}
