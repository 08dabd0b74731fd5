import { registerPlugin } from '@capacitor/core'
import { FileTransfer, type ProgressStatus } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { platform } from './native'

/** The folder for what the app downloads; its path ends in a slash. */
async function wwwDirectory(): Promise<string> {
  // From Android 10 on, an app can't write to the shared folders.
  const android = { directory: Directory.Cache, path: '' }
  const ios = { directory: Directory.Documents, path: 'DCIM/Camera' }
  const { uri } = await Filesystem.getUri(platform() === 'IOS' ? ios : android)
  return `${uri.replace(/\/$/, '')}/`
}

/** Saves a file into the download folder and returns its full path. `tell` is the progress callback, in percent. */
export async function download(url: string, fileName: string, tell: (percent: number) => void): Promise<string> {
  const path = (await wwwDirectory()) + fileName
  let ended = false
  const hear = (progress: ProgressStatus) => {
    if (ended || progress.url !== url || !progress.contentLength) return
    tell(Math.round((progress.bytes / progress.contentLength) * 100))
  }
  const listener = await FileTransfer.addListener('progress', hear)
  try {
    await FileTransfer.downloadFile({ url, path, progress: true })
  } finally {
    ended = true
    void listener.remove()
  }
  return path
}

interface NativePreferences {
  customCmd(options: { arguments: [{ action: 'NewVersionInstall'; append: { targetPath: string } }] }): Promise<unknown>
}
const preferences = registerPlugin<NativePreferences>('NativePreferences')

/** Hands a downloaded app package to the phone's installer, whose reply nobody waits for. */
export const installPackage = (targetPath: string): void =>
  void preferences.customCmd({ arguments: [{ action: 'NewVersionInstall', append: { targetPath } }] }).catch(() => {})
