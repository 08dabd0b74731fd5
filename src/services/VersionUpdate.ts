import type { Code } from '@/account/user'
import { download, installPackage } from '@/platform/download'
import { askStorage } from '@/platform/native'
import { askTwice } from '@/platform/permission'
import { hideLoading, showLoading } from '@/ui/overlay'
import { showAlert } from '@/ui/popups'
import { SERVER_ENV } from './configuration'
import { operation } from './operations/operation'

/** What the back end tells of the newest version. */
export interface Release {
  latest: Code
  latestPatchVersion: string
  /** Whether the app may speak up at start, and how often at most. */
  needalert: unknown
  alertTimes: Code
  /** Whether phones that install through their store are told at all. */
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
    const tell = (percent: number) => showLoading(`正在下载 ${percent}%`)
    tell(0)
    try {
      if (!isTrusted(address)) throw new Error('No package is taken from there')
      const path = await download(address, 'bizapp.apk', tell)
      await installPackage(path).catch(() => {})
      hideLoading()
    } catch {
      hideLoading()
      void showAlert('下载失败，请稍候重试')
    }
  },
}

/** What is going to be installed comes over a road that nobody can change on the way, or from one of our own hosts. */
function isTrusted(address: string): boolean {
  const { protocol, hostname } = new URL(address)
  return protocol === 'https:' || (protocol === 'http:' && Object.values(SERVER_ENV).some((at) => isAt(hostname, at)))
}

const isAt = (hostname: string, setting: unknown) =>
  typeof setting === 'string' && /^https?:/.test(setting) && new URL(setting).hostname === hostname
