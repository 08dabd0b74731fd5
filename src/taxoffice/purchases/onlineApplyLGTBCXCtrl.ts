/*
 * Lets the user choose a device, without asking for an invoice type, and passes its `jsbh` on to
 * `onlineApplySynch`.
 */
import { passes } from '@/ui/forms/formRules'
import { go } from '@/ui/navigation'
import { NOTICE } from '@/ui/popups'
import { deviceChoice } from '../deviceChoice'

export function onlineApplyLGTBCXCtrl() {
  const choice = deviceChoice({ label: '开票设备', loading: '载入中...', scene: 'onlineApplyLGTBCXCtrl' })

  function nextStep(): void {
    if (passes(NOTICE, [choice.kpsb, '请选择开票设备'])) void go('onlineApplySynch', { jsbh: choice.kpsb })
  }

  return { choice, nextStep }
}
