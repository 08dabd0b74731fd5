/*
 * Registers the payment records, printer and device screens. The list takes a period, and the
 * detail takes a `bizOrderNumber` instead of a record.
 */
import type { Period } from '@/reportList/period'
import { param, screen } from '@/ui/navigation'
import { text } from './params'

/**
 * Both print flags of `bluetoothMng` start as false, so a caller names just the one it wants; the
 * other parameters have no starting value.
 */
export const paymentStates = {
  transListView: screen('/transListView', () => import('@/payment/records/templates/transListView.vue'), {
    params: { queryType: param<Period>() },
  }),
  transDetailsView: screen('/transDetailsView', () => import('@/payment/records/templates/transDetailsView.vue'), {
    params: { bizOrderNumber: text },
  }),
  bluetoothMng: screen('/bluetoothMng', () => import('@/payment/printer/templates/bluetoothMng.vue'), {
    params: { printSimkeyInvoice: false, printCodeInvoice: false },
  }),
  saoMaTai: screen('/saoMaTai', () => import('@/payment/devices/templates/saoMaTai.vue')),
  saoMaTaiWifi: screen('/saoMaTaiWifi', () => import('@/payment/devices/templates/saoMaTaiWifi.vue')),
  cloudspeakersConfig: screen(
    '/cloudspeakersConfig',
    () => import('@/payment/devices/templates/cloudspeakersConfig.vue'),
  ),
}
