import { AppEntryEditMode, endsEditing, getAppEntryList, isFlagSet } from '@/merchant/appEntries'
import { LocalStore } from '@/platform/LocalStore'
import { NativeBridge, readRecord } from '@/platform/native'
import { ask } from '@/services/ask'
import { encode, encodeForm } from '@/services/backend/formEncoding'
import { isFirstTap, isWebAddress } from '@/services/openAddress'
import { AppEntrySrv } from '@/services/operations/AppEntrySrv'
import type { AppEntry } from '@/services/replies/merchant'
import {
  getOperatorId,
  getUnionStoreId,
  isEmployee,
  isMerchant,
  isPartnerPlatform,
  user,
  type Code,
} from '@/session/user'
import { showToast } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { localEntries } from './localEntries'

/** The tap on an entry. */
export function onClickAppEntry(entry: AppEntry, merchantId: Code | undefined): void {
  const link = String(entry.link ?? '')
  const rest = link.slice(6)
  if (AppEntryEditMode.value && !endsEditing(entry)) {
    if (!isFlagSet(entry.isFixed)) void switchVisibility(entry, merchantId)
  } else if (!isFlagSet(entry.visible)) return
  else if (link.startsWith('local')) localEntries.get(rest)?.()
  else if (!isFirstTap(link)) return
  else if (link.startsWith('outer') && isWebAddress(rest)) NativeBridge.tell('openOuterUrl', rest)
  else if (link.startsWith('third')) openThirdApp(rest)
  else if (isWebAddress(link)) openPage(entry, merchantId)
}

const switchVisibility = once(async ({ entryId }: AppEntry, merchantId: Code | undefined) => {
  const answer = await ask(AppEntrySrv.edit({ merchantId, entryId }), { loading: true, words: { from: 'des' } })
  if (answer.outcome === 'dropped') return
  if (answer.outcome !== 'done') showToast(answer.text)
  await getAppEntryList(merchantId)
})

/** Starts another app and tells it who is signed in. */
function openThirdApp(text: string): void {
  const app = readRecord(text)
  if (!app) return
  const { merchantId, name, nsrsbh, merchant_info } = user()
  const [who, mobile] = isPartnerPlatform() ? [name, nsrsbh] : [merchant_info?.name, merchant_info?.cellPhone]
  app.append = `from=ledroapp&merchantId=${encode(merchantId ?? '')}&name=${encode(who ?? '')}&mobile=${encode(mobile ?? '')}`
  NativeBridge.tell('openThirdApp', app)
}

/** Opens a page in the in-app browser. The pages of the mall and of its partner get the user's ids. */
function openPage({ link, pageTitle, channelID }: AppEntry, merchantId: Code | undefined): void {
  // The mall's pages are packaged with the app.
  const mallPage = link.split('durudovazudo/')[1]
  // No address from outside leads out of their folder. Address parsers drop tabs and line breaks.
  if (/(\.|%2e){2}/i.test(mallPage?.replace(/[\t\n\r]/g, '') ?? '')) return
  let address = mallPage === undefined ? link : `eshop/${mallPage}`
  if (address.includes('dist')) {
    const [isAdmin, contactId] = isMerchant() ? [1, merchantId] : [0, user().id]
    address += `?${encodeForm({ isLedro: 1, isAdmin, contactId, kvMerchantId: merchantId })}`
  }
  if (address.includes('docs')) {
    const token = LocalStore.getObject<{ token: string }>('crispelStore').token?.split(' ')[1]
    if (!token) return
    // The partner's pages expect "null" as store and operator for the merchant's own account.
    const [unionStoreId, operatorId] = isEmployee() ? [getUnionStoreId(), getOperatorId()] : ['null', 'null']
    address += `?${encodeForm({ token, channelID, merchantId: user().merchantId, unionStoreId, operatorId })}`
  }
  NativeBridge.tell('openBrowserWithUrl', address, pageTitle ?? '')
}
