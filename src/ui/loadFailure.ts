import { showAlert } from './popups'

let log = (_name: string, _error: unknown) => {}

/** The shell connects the cloud log here. */
export const onLoadFailure = (listener: typeof log) => void (log = listener)

/** The code of a screen or dialog couldn't be loaded, or threw while it was being built or entered. */
export function reportLoadFailure(name: string, error: unknown): void {
  console.error(`Can't open ${name}:`, error)
  log(name, error)
  void showAlert('页面加载失败，请重试')
}
