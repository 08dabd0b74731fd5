import { shallowRef } from 'vue'
import { isOwnPlatform } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { go } from '@/ui/navigation'
import { servicePage } from '../shared/servicePage'
import { getNsrsbh, NO_TAXPAYER_ID, partnerNsrsbh } from './applicant'
import { INVOICE_SERVICE } from './invoiceStatus'

export function ticketBusiness() {
  const isKorvelStatus = isOwnPlatform()
  const nsrsbh = shallowRef<string>()

  async function loadMore(): Promise<boolean> {
    const registered = await getNsrsbh()
    nsrsbh.value = registered ?? nsrsbh.value
    return registered !== undefined
  }

  function modifyNsrsbh(isModify: boolean): void {
    if (passes([isKorvelStatus || partnerNsrsbh(), NO_TAXPAYER_ID])) void go('ticketApply', { isModify })
  }

  return servicePage(INVOICE_SERVICE, {
    apply: () => modifyNsrsbh(false),
    details: isKorvelStatus ? { text: '修改', run: () => modifyNsrsbh(true) } : undefined,
    moreFacts: () => [{ label: '纳税人识别号:', value: nsrsbh.value, missing: nsrsbh.value === undefined ? '' : '--' }],
    loadMore,
  })
}
