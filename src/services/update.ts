import { reactive, shallowRef } from 'vue'
import { PATCH_VERSION, SERVER_ENV, VERSIONCODE } from '@/platform/configuration'
import { download, installPackage } from '@/platform/download'
import { LocalStore } from '@/platform/LocalStore'
import { askStorage, hasNativeSide, NativeBridge, platform } from '@/platform/native'
import { askTwice } from '@/platform/permission'
import { is, type Code } from '@/session/user'
import { compactDate } from '@/ui/dates'
import { holdLoading } from '@/ui/overlay'
import { askConfirm, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { always, ask } from './ask'
import type { ServerReply } from './backend/reply'
import { operation } from './operations/operation'

/** The newest version, as the back end describes it. */
export interface Release {
  latest: Code
  latestPatchVersion: string
  /** Whether the update may be offered at start, and how often at most. */
  needalert: unknown
  alertTimes: Code
  /** Whether it is offered on phones that update through an app store. */
  iosAlert: Code
  link: string
  iosDownLoadPage: string
}

export const VersionUpdate = {
  check: operation<Release>('CHECK_VERSION'),

  /** Downloads a package and installs it, once the app may write files. */
  async downloadApk(address = ''): Promise<void> {
    const allowed = await askTwice(askStorage, {
      again: '更新应用必须存储权限，是否重新授权',
      settings: '更新应用必须存储权限，请在设置-权限中开启"澈岭铺易宝"的存储权限',
    }).catch(() => undefined)
    if (!allowed) return
    const percent = shallowRef(0)
    const release = holdLoading(() => `正在下载 ${percent.value}%`)
    try {
      if (!isTrusted(address)) throw new Error('No package is taken from there')
      const path = await download(address, 'bizapp.apk', (arrived) => (percent.value = arrived))
      installPackage(path)
    } catch {
      void showAlert('下载失败，请稍候重试')
    }
    release()
  },
}

/** A package is installed, so it must come over https or from one of our own hosts. */
function isTrusted(address: string): boolean {
  const { protocol, hostname } = new URL(address)
  return protocol === 'https:' || (protocol === 'http:' && Object.values(SERVER_ENV).some((at) => isAt(hostname, at)))
}

const isAt = (hostname: string, setting: unknown) =>
  typeof setting === 'string' && /^https?:/.test(setting) && new URL(setting).hostname === hostname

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
  // An expired record still counts for this one check.
  const earlier = offered()
  if (Number(earlier.lastAlertVersionCode) <= Number(VERSIONCODE)) LocalStore.remove(OFFERED)

  const answer = await ask(VersionUpdate.check(), { wanted: always })
  if (answer.outcome !== 'done') return
  const release = answer.reply
  // A second check may have made its offer in the meantime.
  const last = { ...earlier, ...offered() }
  const today = compactDate(new Date())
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
export const updateApplication = once(async () => {
  const { androidDownloadLink: link, iosDownloadLink: iosDownLoadPage } = offered()
  await offerUpdate('是否确认更新到新版本？', '确认', { link, iosDownLoadPage })
})
