import { exitApp, onBackButton } from '@/platform/phone'
import { pressBackKey } from '@/ui/backKey'
import { back, screens } from '@/ui/navigation'
import { showToast } from '@/ui/popups'

const NEVER_BACK = ['tab.statistic', 'tab.management']
const EXIT_WINDOW_MS = 2000

let exitArmed = false

/** What lies above the screen takes the key first; a second press on a top screen leaves the app. */
export const handleBackButton = () =>
  onBackButton(() => {
    if (pressBackKey()) return
    if (exitArmed) return exitApp()
    if (screens.behind && !NEVER_BACK.includes(screens.current!.name)) return void back()
    exitArmed = true
    showToast('再按一次退出')
    setTimeout(() => (exitArmed = false), EXIT_WINDOW_MS)
  })
