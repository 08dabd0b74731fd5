import './ui/vant.css'
import './ui/theme.css'
import { createApp } from 'vue'
import { applyDeviceModel, edition, storeStartValues } from '@/platform/configuration'
import { startNavigation } from '@/ui/navigation'
import { LocalStore } from './platform/LocalStore'
import { hasNativeSide } from './platform/native'
import type { DeviceInfo } from './platform/phone'
import App from './shell/App.vue'
import { dialogs } from './shell/dialogs'
import { exposeNativeCalls } from './shell/nativeCalls'
import { states } from './shell/states'
import { defineDialogs } from './ui/dialogs'
import { onLoadFailure } from './ui/loadFailure'

exposeNativeCalls()
storeStartValues()
// The device model arrives after the first paint, which on a terminal must already hide unsupported features.
if (hasNativeSide()) applyDeviceModel(LocalStore.getObject<DeviceInfo>('deviceInfo').model ?? '')
document.documentElement.dataset.edition = edition.appName === 'lumaTide' ? 'partner' : 'main'
document.title = edition.appNameChinese
defineDialogs(dialogs)
onLoadFailure(async (name, error) => {
  const { AliLogSrv } = await import('./services/AliLogSrv')
  void AliLogSrv.logger(0, 5, { title: '页面加载失败', description: String(error), refer: { sceneEntry: name } })
})
createApp(App).mount('#app')

// The rest loads after the first screen is shown, for slow terminals.
void startNavigation(states, 'tab.dash').finally(() => import('./shell/start').then(({ start }) => start()))
