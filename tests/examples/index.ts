// The examples of ARCHITECTURE.md, so that `npm test types` compiles them.
import { ask } from '@/services/ask'
import { MerchantService } from '@/services/MerchantService'
import { getMerchantId } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { param, screen } from '@/ui/navigation'
import { NOTICE, showToast } from '@/ui/popups'
import { once } from '@/ui/waiting'

/**
 * The template is imported inside a function, so its code is loaded when that function is called
 * and not with this module.
 */
export const states = {
  applications: screen('/applications', () => import('./templates/applications.vue'), {
    params: { unionMerchantId: param<string>() },
  }),
}

const form = { sn: '' }
export const save = once(async () => {
  // A failed check returns before the request is built, so nothing is sent.
  if (!passes([form.sn, '请输入序列号'])) return
  const answer = await ask(MerchantService.bindCloudspeakers({ merchantId: getMerchantId(), sn: form.sn }), {
    loading: '保存中',
    alert: NOTICE,
    log: { service: 1, title: '绑定失败', scene: 'cloudspeakersConfigCtrl' },
  })
  // Success is the one outcome handled here; for the others the alert and log options are handed
  // to `ask`.
  if (answer.outcome === 'done') showToast('已保存')
})
