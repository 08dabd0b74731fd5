import { reactive } from 'vue'
import { ask } from '@/services/ask'
import { EventReport } from '@/services/operations/EventReport'
import { unionMerchantId } from '@/session/user'
import { showDialog } from '@/ui/dialogs'
import { go, whileOpen } from '@/ui/navigation'
import { once } from '@/ui/waiting'

export function TransServiceCtrl() {
  const isOpen = whileOpen()
  /** No request carries the products. */
  const form = reactive({ qrCode: true, blankSel: true, posSel: false, bankSign: false, grantPrivilege: true })

  const chooseVariant = (withPos: boolean) =>
    void Object.assign(form, { qrCode: true, blankSel: !withPos, posSel: withPos })

  const judgeJumpTo = once(async () => {
    if (!form.grantPrivilege) return go('gateWayList')
    const request = EventReport.grantTransService({ unionMerchantId: unionMerchantId() })
    const answer = await ask(request, { loading: '提交中', alert: true })
    if (answer.outcome === 'done' && isOpen()) await go('serviceApply')
  })

  return { form, chooseVariant, showGrantRightAgreement: () => showDialog('grantModal'), judgeJumpTo }
}
