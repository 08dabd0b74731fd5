/*
 * Supplies the cashier popup with its state and actions. The amount and the remark live in the
 * shared `cashier` state and are only read and written through here; the keypad's visibility is
 * local. Each key passes through `press`, which first closes off the last sale and then changes
 * the amount.
 */
import { computed, shallowRef, watch } from 'vue'
import { refreshStatistic } from '@/homeFigures/statistic'
import { cashier, cashierOpening, hiddenCashierModalModal } from '@/state/cashier'
import { amountText } from '@/ui/amounts'
import { useOpening } from '@/ui/opening'
import { cashier_clickCashForPay, cashier_clickQRForPay, cashier_clickScanForPay, isCollecting } from './collect'
import { cashier_clearNumber, cashier_keyboardInput, cashier_minusNumber, keyedCents } from './keypad'
import { beginNextSale } from './nextSale'
import { checkRemarkEmoji, removePaymentRemark } from './sale'
import { beginStatusLine, clearPaid, statusLine } from './statusLine'

const WAYS = [
  { name: '扫一扫', icon: 'scan', pay: cashier_clickScanForPay },
  { name: '收款码', icon: 'qr', pay: cashier_clickQRForPay },
  { name: '现金', icon: 'gold-coin-o', pay: cashier_clickCashForPay },
]

/**
 * A running payment hides whatever the status line holds until it ends.
 */
const status = () => (isCollecting() ? { tone: 'waiting', text: '正在收款，请稍候' } : statusLine())

export function cashierCtrl() {
  const isKeypadShown = shallowRef(true)
  const showKeyBorad = () => void (isKeypadShown.value = true)
  useOpening('CashierModal', showKeyBorad)
  // Runs once during setup and then at each new opening, synchronously, so that no code after the
  // change sees the former opening's line.
  watch(cashierOpening, beginStatusLine, { immediate: true, flush: 'sync' })
  // `isLong` below turns true from 10000.00 on, which has eight characters; 9999.99 has seven.
  const amount = computed(() => amountText(keyedCents()))

  return {
    WAYS,
    amount,
    isLong: computed(() => amount.value.length > 7),
    status: computed(status),
    remark: computed({ get: () => cashier.paymentRemark.bz ?? '', set: (bz) => (cashier.paymentRemark = { bz }) }),
    removePaymentRemark,
    isKeypadShown,
    hiedKeyBorad: () => void (isKeypadShown.value = false),
    leaveRemark() {
      checkRemarkEmoji()
      showKeyBorad()
    },
    press(key: string) {
      // The next customer's amount must not look paid.
      clearPaid()
      // Must come before the key is applied. After a payment of 12.00 the key 5 then gives 0.05;
      // without the reset it would give 120.05.
      beginNextSale()
      if (key === 'C') cashier_minusNumber()
      else if (key === 'AC') cashier_clearNumber()
      else cashier_keyboardInput(Number(key))
    },
    close() {
      hiddenCashierModalModal()
      refreshStatistic()
    },
  }
}
