import { hasStoredDevice } from '@/invoiceGateway/configuredDevice'
import { getNBUserType, setDefaultInvoiceDevice } from '@/invoiceGateway/defaultDevice'
import { SERVER_COPY } from '@/invoiceGateway/storedDevice'
import { fetchLostEntries } from '@/merchant/appEntries'
import { initConstans } from '@/merchant/dictionaries'
import { getLimitSearch } from '@/merchant/quota'
import { getServiceStatus, lacksServiceStatus } from '@/merchant/serviceStatus'
import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { ask } from '@/services/ask'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { posInfo, storedPosInfo, type PosInfo } from '@/services/terminal'
import { thisSession } from '@/session/session'
import {
  getMerchantId,
  is,
  isNingboPlat,
  isNingboUser,
  isPartnerPlatform,
  isTaxOfficeUser,
  sendUserinfo,
  storeUser,
  user,
  type Code,
} from '@/session/user'

// What every account needs beside its own record: fetched after a login or a registration, and again when missing.

/** Requests the merchant's record from the payment platform. */
export const askMerchantRecord = (unionMerchantId: Code) =>
  AccountCenter.getPosInfo({ device_id: LocalStore.get('uuid'), unionMerchantId })

export function storeMerchantRecord(record: Partial<PosInfo>): void {
  const { outMerchantId, mchntFullName, platform, merchant_config, level_1 } = record
  const ofPlatform = isPartnerPlatform() ? { showJvBanner: is(level_1, '135') } : { platform }
  storeUser({ ...user(), outMerchantId, mchntFullName, ...ofPlatform })
  LocalStore.setObject('merchant_config', merchant_config)
  LocalStore.setObject('platform', platform)
}

/** The report filters and the invoicing limits are fetched later, after the first screen's data. */
export function fetchListsSoon(): void {
  const same = thisSession()
  setTimeout(() => {
    if (!same()) return
    initConstans()
    void getLimitSearch()
  }, 2000)
}

export function learnNingboUserType(): void {
  // These merchants belong to the tax office's organisation in Ningbo, which their login doesn't name.
  if (isTaxOfficeUser() || isNingboPlat()) LocalStore.setObject('orginfo', { orgid: SERVER_ENV.ORGIDNINGBO })
  const nsrsbh = user().merchant_info?.nsrsbh ?? user().xml?.nsrsbh
  if (isNingboUser() && nsrsbh) void getNBUserType(nsrsbh, SERVER_ENV.ORGIDNINGBO)
}

/** Fetches the signed-in account's missing data, without overlay or alert. */
export function fetchMissingAccountData(): void {
  const merchantId = getMerchantId()
  if (!merchantId) return
  if (!user().outMerchantId) void fetchMerchantRecord(merchantId)
  if (!storedPosInfo().outMerchantId) void posInfo({ unionMerchantId: merchantId })
  if (!LocalStore.get('NB_USER_TYPE')) learnNingboUserType()
  if (lacksServiceStatus()) void getServiceStatus(merchantId, { silent: true })
  void setDefaultInvoiceDevice(merchantId, { silent: true })
  fetchLostEntries()
}

/** Fetches and stores the merchant's record. False without an answer. */
export async function fetchMerchantRecord(merchantId: Code): Promise<boolean> {
  const answer = await ask(askMerchantRecord(merchantId), {
    // An empty answer would erase what is known.
    read: (record) =>
      required((record.outMerchantId ?? record.platform ?? record.merchant_config) !== undefined && record),
  })
  if (answer.outcome !== 'done') return false
  const { merchant_config } = answer.reply
  // The back end names the device that any counter has saved last. The reduced rate is asked for this phone's.
  const ownDevice = hasStoredDevice() && { [SERVER_COPY]: LocalStore.getObject('merchant_config')[SERVER_COPY] }
  storeMerchantRecord({ ...answer.reply, merchant_config: { ...merchant_config, ...ownDevice } })
  sendUserinfo()
  if (isNingboPlat()) learnNingboUserType()
  return true
}
