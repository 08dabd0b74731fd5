import { LocalStore } from '@/platform/LocalStore'
import { encode } from '@/services/backend/formEncoding'
import { CommonTools } from '@/services/CommonTools'
import { isWebAddress } from '@/services/openAddress'
import { AccountCenter } from '@/services/operations/AccountCenter'
import type { UserProperty } from '@/services/replies/merchant'
import { getMerchantId } from '@/session/user'
import { hideDialog, showDialog } from '@/ui/dialogs'
import { askConfirm } from '@/ui/popups'

/** Opens a promotion's page with the merchant's id. Only web addresses are opened. */
function pageOf(url: string | undefined): string | undefined {
  if (!isWebAddress(url)) return undefined
  return `${url}${url.includes('?') ? '&' : '?'}merchantId=${encode(getMerchantId() ?? '')}`
}

export async function showPromote(title?: string, content?: string, url?: string, pictureUrl?: string): Promise<void> {
  const page = pageOf(url)
  if (pictureUrl) {
    hideDialog('promotionPicture')
    return showDialog('promotionPicture', {
      picture: pictureUrl,
      text: [title, content].filter(Boolean).join('\n'),
      page,
    })
  }
  // An authorisation request comes as the same kind of message and has nothing to promote.
  if (!title && !content && !page) return
  const wording = { title: title || undefined, ok: page ? '了解更多' : '确定', personal: true }
  if ((await askConfirm(content ?? '', wording)) && page) CommonTools.openOuterURL(page)
}

/** Tells the back end that a promotion's notification was opened. */
export function reportMerchantPromote(msg_id: string): void {
  const property = LocalStore.getObject<UserProperty>('userProperty')
  if (!Object.keys(property).length) return
  void AccountCenter.reportPromote({
    merchant_id: property.merchantid,
    msg_id,
    device_id: LocalStore.get('uuid'),
    channel_code: property.channels_info?.code,
    channel_name: property.channels_info?.channelName,
    merchant_name: property.name,
    province_code: property.province,
    level_1: property.level_info?.level_1 ?? property.level_1,
  })
}
