/*
 * Registers a taxpayer id for invoicing by either of two separate routes. registerForInvoicing
 * chains up to three requests, each resolving with whether it succeeded, so that a false result
 * stops those after it. QdMerchantRegister sends a single request and handles the screen itself.
 * Both routes store the id locally once the back end has accepted it.
 */
import { storeNsrsbh } from '@/account/login/renewServices'
import { ask } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import { isOwnPlatform, unionMerchantId, user } from '@/session/user'
import { back } from '@/ui/navigation'
import { showAlert } from '@/ui/popups'

const SHOWS_DES = { alert: true, words: { from: 'des' } }
const NOT_OPENED = '无法获取商户信息,开通失败'

/**
 * For other merchants the field is left out altogether; on our own platform a missing invoicePlat
 * is sent as 0.
 */
const platform = () => (isOwnPlatform() ? { platform: user().channel_info?.invoicePlat ?? 0 } : {})
const merchant = () => ({ merchantId: unionMerchantId(), ...platform() })

async function updateNsrsbh(taxpayerId: string): Promise<boolean> {
  const answer = await ask(AccountCenter.updateNsrsbh({ taxpayerId, ...merchant() }), SHOWS_DES)
  // The id is stored right after this step, so it stays stored even if a later step of the chain
  // fails.
  if (answer.outcome === 'done') storeNsrsbh(taxpayerId)
  return answer.outcome === 'done'
}

async function submitNsrsbh(nsrsbh: string): Promise<boolean> {
  const answer = await ask(AccountCenter.ticketBusiness({ nsrsbh, ...merchant() }), SHOWS_DES)
  if (answer.outcome === 'done') storeNsrsbh(nsrsbh)
  return answer.outcome === 'done'
}

/**
 * The last step stores nothing, since submitNsrsbh has already done so; its result alone decides
 * whether the chain as a whole succeeded.
 */
async function checkResult(nsrsbh: string): Promise<boolean> {
  const fields = { nsrsbh, isMid: isOwnPlatform() ? 1 : 0, channelId: user().channelId, ...platform() }
  const answer = await ask(AccountCenter.ticketBusinessApp(fields), {
    alert: true,
    words: { refused: NOT_OPENED, lost: NOT_OPENED },
  })
  return answer.outcome === 'done'
}

/** Registers the merchant for invoicing. The first failure is shown and ends the chain. */
export const registerForInvoicing = async (nsrsbh: string, isModify: boolean) =>
  (!isModify || (await updateNsrsbh(nsrsbh))) && (await submitNsrsbh(nsrsbh)) && checkResult(nsrsbh)

/** Registers a merchant of our own platform with the partner's invoice platform. No control offers this. */
export async function QdMerchantRegister(nsrsbh: string, isOpen: () => boolean): Promise<void> {
  const { tel: username, merchantId, merchant_info } = user()
  const fields = {
    username,
    companyname: merchant_info?.name,
    nsrsbh,
    merchantId,
    servicenum: merchant_info?.operatorId,
  }
  const answer = await ask(EventReport.RegisterMerchantQD(fields), { loading: true, alert: true })
  if (answer.outcome !== 'done') return
  storeNsrsbh(nsrsbh)
  // Only the step back depends on the screen still being open; the success message appears either
  // way.
  if (isOpen()) void back()
  void showAlert('发票业务进件成功,请等待审核')
}
