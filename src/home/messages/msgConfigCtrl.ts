/*
 * Backs the message settings: it shows the switches as stored on the phone and reads them again at
 * each entry. A change to payment or order messages goes to the back end first and is stored once
 * that has accepted it. The voice alerts switch asks no server here: it is stored and handed to
 * the push service straight away.
 */
import { reactive, shallowRef } from 'vue'
import { SWITCHES } from '@/homeFigures/statistic'
import { LocalStore } from '@/platform/LocalStore'
import { setPaymentVoiceAlertsFlag } from '@/push/JPushService'
import { wantsMessages } from '@/push/pushSwitch'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { thisSession } from '@/session/session'
import { getMerchantId, isTaxOfficeUser } from '@/session/user'
import { onEnter } from '@/ui/navigation'

const stored = () => ({
  paymentMsg: wantsMessages('paymentMsg'),
  thirdOrderMsg: wantsMessages('thirdOrderMsg'),
  paymentVoiceAlertsFlag: wantsMessages('paymentVoiceAlertsFlag'),
})

export function msgConfigCtrl() {
  const saved = reactive(stored())
  /** Follows the payment switch as it stands, saved or not. */
  const offersVoice = shallowRef(saved.paymentMsg)
  // A change may wait for an earlier one until after a sign-out.
  const same = thisSession()
  onEnter(() => Object.assign(saved, stored()))

  const change = (key: keyof typeof SWITCHES) => async (on: boolean) => {
    // Checked before the request is built, because the merchant id is read there and would be the
    // next login's.
    if (!same()) return false
    const value = on ? 1 : 0
    const answer = await ask(
      AccountCenter.updateMsgConfig({ merchant_id: getMerchantId(), name: SWITCHES[key], value }),
    )
    // Any other outcome leaves the stored value as it was, and the caller gets false.
    if (answer.outcome === 'done') LocalStore.set(key, value)
    return answer.outcome === 'done'
  }

  return {
    saved,
    offersVoice,
    offersOrders: !isTaxOfficeUser(),
    paymentMsgChange: change('paymentMsg'),
    thirdOrderMsgChange: change('thirdOrderMsg'),
    async paymentVoiceAlertsChange(on: boolean): Promise<boolean> {
      LocalStore.set('paymentVoiceAlertsFlag', on ? 1 : 0)
      setPaymentVoiceAlertsFlag(on ? 1 : 0)
      return true
    },
  }
}
