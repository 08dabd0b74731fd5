import { reactive } from 'vue'
import { is } from '@/account/user'
import { LocalStore } from '@/platform/LocalStore'
import { hasNativeSide, NativeBridge, platform } from '@/platform/native'
import { askConfirm } from '@/ui/popups'
import { isDone, type ServerReply } from './backend/RequestSrvData'
import { CommonTools } from './CommonTools'
import { PATCH_VERSION, VERSIONCODE } from './configuration'
import { VersionUpdate, type Release } from './VersionUpdate'

/** What the home page's update tip shows. */
export const update = reactive({ showUpdateTips: 0, currentPatchVersion: '', latestPatchVersion: '' })

/** The last offer at start, kept until the app runs the version that was offered. */
interface Offered {
  alertedTimes: number
  /** yyyyMMdd */
  lastAlertDate: string
  lastAlertVersionCode: ServerReply<Release>['latest']
  currentPatchVersion: string
  latestPatchVersion?: string
  androidDownloadLink?: string
  iosDownloadLink?: string
}
const OFFERED = 'versionAlertInfo'
const offered = () => LocalStore.getObject<Offered>(OFFERED)

/** Whether there's a newer version that this phone can be offered. */
export const isNewer = ({ latest, iosAlert }: ServerReply<Release>) =>
  Number(latest) > Number(VERSIONCODE) && (platform() === 'ANDROID' || (platform() === 'IOS' && is(iosAlert, '1')))

export const runningVersion = `当前版本号:${PATCH_VERSION}`
export const bothVersions = ({ latestPatchVersion }: ServerReply<Release>) =>
  `${runningVersion}\n最新版本号: ${latestPatchVersion}`

/** Offers a newer version and, when the user agrees, fetches it in the way of this phone. */
export async function offerUpdate(
  message: string,
  ok: string,
  { link, iosDownLoadPage }: Partial<Pick<Release, 'link' | 'iosDownLoadPage'>>,
): Promise<void> {
  if (!(await askConfirm(message, { ok }))) return
  if (platform() === 'ANDROID') await VersionUpdate.downloadApk(link)
  if (platform() === 'IOS' && iosDownLoadPage) NativeBridge.tell('openDownLoadPage', iosDownLoadPage)
}

/** The check at start: it may offer a newer version, as often as the server allows. */
export async function checkVersion(): Promise<void> {
  update.showUpdateTips = 0
  if (!hasNativeSide()) return
  // A record that has served its time still counts for this one check.
  const last = offered()
  if (Number(last.lastAlertVersionCode) <= Number(VERSIONCODE)) LocalStore.remove(OFFERED)

  const release = await VersionUpdate.check()
  if (!isDone(release)) return
  const today = CommonTools.formatDate(new Date())
  if (isNewer(release) && mayAlert(release, last, today)) {
    void offerUpdate(`${bothVersions(release)}\n${INVITATION[platform()]}`, '更新', release)
    LocalStore.setObject(OFFERED, {
      alertedTimes: (last.alertedTimes ?? 0) + 1,
      lastAlertDate: today,
      lastAlertVersionCode: release.latest,
      currentPatchVersion: PATCH_VERSION,
      latestPatchVersion: release.latestPatchVersion,
      androidDownloadLink: release.link,
      iosDownloadLink: release.iosDownLoadPage,
    } satisfies Offered)
  }
  const { currentPatchVersion, latestPatchVersion = '' } = offered()
  if (currentPatchVersion) Object.assign(update, { showUpdateTips: 1, currentPatchVersion, latestPatchVersion })
}

const INVITATION = {
  ANDROID:
    '检测到新版本，是否更新？\n选择"确定"将自动下载安装。\n选择"取消"，您仍可在"我的-设置-关于-应用更新"处进行升级',
  IOS: '检测到新版本，是否更新？\n',
  HTML: '',
}

/** At most once a day, and no more often than the server allows; without a number it sets no limit. */
const mayAlert = ({ needalert, alertTimes }: ServerReply<Release>, last: Partial<Offered>, today: string) =>
  needalert === 1 && Number(alertTimes ?? Infinity) > (last.alertedTimes ?? 0) && last.lastAlertDate !== today

/** The update from the home page's tip. */
export async function updateApplication(): Promise<void> {
  const { androidDownloadLink: link, iosDownloadLink: iosDownLoadPage } = offered()
  await offerUpdate('是否确认更新到新版本？', '确认', { link, iosDownLoadPage })
}
