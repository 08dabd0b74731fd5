/*
 * Starts everything that needs the native side: device facts, stored account data, push, logging
 * and the handlers for leaving and returning to the app. The steps are launched side by side, and
 * most failures are left to the step itself. Only the phone's id is waited for: once that attempt
 * has ended, missing account data is fetched, and a login handed over by another app is taken up
 * if the id is known. What is learnt goes to `LocalStore`, where later code reads it.
 */
import { watch } from 'vue'
import { fetchListsSoon, fetchMissingAccountData } from '@/account/login/accountData'
import { loginFromChannelAuth } from '@/account/login/handedOver'
import { checkChannelUserAndLogout } from '@/account/logout'
import { checkAccount } from '@/account/remembered'
import { fetchEmployeeJurisdiction, fixLocalstorageAfterNewVersion } from '@/account/rights'
import { checkStaffInfo, getStaffInfoStatus } from '@/account/staffWatch'
import { autoCheckFunction } from '@/invoice/config/selfCheck'
import { hasCheckInfo } from '@/invoice/device/checkInfo'
import { autoQueryCBResult } from '@/invoice/maintenance/reporting/autoQueryCBResult'
import { getAppEntryList, lateArrivals } from '@/merchant/appEntries'
import { getMerchantQyxz } from '@/merchant/reducedRate'
import { getChannelBdTel } from '@/merchant/supportLines'
import { applyDeviceModel, isSimplifiedModel, SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { askDeviceId, hasNativeSide, NativeBridge, readRecord } from '@/platform/native'
import { askTwice } from '@/platform/permission'
import {
  setUpKeyboardAndStatusBar,
  askAppVersion,
  askDeviceInfo,
  exitApp,
  onDeparture,
  onResume,
} from '@/platform/phone'
import { jpushStop } from '@/push/JPushService'
import { jpushResume } from '@/push/pushSwitch'
import { AliLogSrv } from '@/services/AliLogSrv'
import { SqliteDB } from '@/services/SqliteDB'
import { checkVersion } from '@/services/update'
import { getMerchantId, isSignedIn, sendUserinfo } from '@/session/user'
import { renewCurrentDay } from '@/state/currentDay'
import { retryLostStart } from './lostStart'

/** Runs once the native side is ready. No step waits for the response of an earlier one. */
export function deviceReady(): void {
  learnDevice().catch(() => {})
  void SqliteDB.initDatabase('my.sqlite', 'KeyValue', 'key VARCHAR(40) NOT NULL PRIMARY KEY, value TEXT NOT NULL')
  void checkAccount()
  void getChannelBdTel()
  fixLocalstorageAfterNewVersion()
  fetchEmployeeJurisdiction()
  checkStaffInfo()
  void getStaffInfoStatus()
  // Read once, before the branch, so that the entries and the push registration below are
  // requested for the same merchant even if the account changes meanwhile.
  const merchantId = getMerchantId()
  if (isSignedIn()) {
    void getAppEntryList(merchantId)
    void getMerchantQyxz()
    fetchListsSoon()
    void jpushResume(merchantId!)
  } else {
    jpushStop()
  }
  // A rejection becomes false, so the `then` at the end still runs: it fetches the missing account
  // data but skips the handed-over login.
  const deviceId = learnDeviceId().catch(() => false)
  NativeBridge.tell('getAccessCoarseLocation', 1)
  void AliLogSrv.init(SERVER_ENV.get('ALI_LOGSTORE'))
  setUpKeyboardAndStatusBar()
  // When the version can't be read, the empty handler leaves the `VERSION` stored by an earlier
  // start in place.
  askAppVersion().then(
    (version) => LocalStore.set('VERSION', version),
    () => {},
  )
  // Registered for the whole run of the app, so these steps repeat at each return to it. The
  // self-check is skipped once there is check info.
  onResume(() => {
    renewCurrentDay()
    fetchMissingAccountData()
    void autoQueryCBResult.queryCB()
    if (!hasCheckInfo()) void autoCheckFunction.checkFunction()
  })
  onDeparture(checkChannelUserAndLogout)
  retryLostStart()
  sendUserinfo()
  // The merchant is tied to the phone's id, which the very first start has yet to learn.
  void deviceId.then((isKnown) => {
    // Runs whether or not the id was learnt, unlike the login below it.
    fetchMissingAccountData()
    if (isKnown) takeHandedOverLogin().catch(() => {})
  })
}

async function learnDevice(): Promise<void> {
  // In a browser there is no device to ask: a fixed marker is stored, and both the update check
  // and `applyDeviceModel` are left out.
  if (!hasNativeSide()) return void LocalStore.set('SYSTEM_VERSION', 'html_test')
  const info = await askDeviceInfo()
  LocalStore.setObject('deviceInfo', info)
  // Simplified models get no automatic update check, which matches the about screen, where their
  // update entry is hidden.
  if (!isSimplifiedModel(info.model)) {
    void checkVersion()
    // A plain `watch` doesn't run at once, so the check above covers the start and this one
    // repeats it when `lateArrivals` changes.
    watch(lateArrivals, checkVersion)
  }
  applyDeviceModel(info.model)
  LocalStore.set('SYSTEM_VERSION', info.version)
}

const NEEDS_PERMISSION = '当前应用缺少必要的电话权限（包括手机信息、IMEI、IMSI），'

/** The back end knows the phone by its id, so there's no way into the app without it. */
async function learnDeviceId(): Promise<boolean> {
  // Without a native side a fixed id stands in, and the result of storing it decides whether the
  // id counts as known.
  if (!hasNativeSide()) return LocalStore.set('uuid', 'html01234567119')
  const device = await askTwice(askDeviceId, {
    again: `${NEEDS_PERMISSION}是否重新授权`,
    settings: `${NEEDS_PERMISSION}请在设置-权限中打开`,
  })
  // The id is stored before the promise resolves, so whoever waits for `deviceId` can already read
  // `uuid`.
  if (device) LocalStore.set('uuid', device.id)
  else exitApp()
  return !!device
}

/** Another app may have left the id of a merchant who is to be signed in. */
async function takeHandedOverLogin(): Promise<void> {
  // `readRecord` may yield nothing, hence the `?.` below: without a record, or without `data` in
  // it, no login is attempted.
  const handedOver = readRecord(await NativeBridge.ask('setOrGetLocalstorage', 'get', 'jumpinfo'))
  if (handedOver?.data) void loginFromChannelAuth(handedOver.data)
}
