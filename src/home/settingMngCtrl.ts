/*
 * Builds the rows of the settings menu and hides those that don't suit the account. What is known
 * of the login is copied at each entry, and the rows are computed from that copy, so a login or
 * logout shows when the screen is entered again.
 */
import { computed, shallowRef } from 'vue'
import { logoutUser } from '@/account/logout'
import { userLogin } from '@/account/userLogin'
import { isEmployee, isMerchant, isSignedIn } from '@/session/user'
import type { MenuRow } from '@/ui/MenuList.vue'
import { go, onEnter } from '@/ui/navigation'
import { chooseAction } from '@/ui/popups'

export function settingMngCtrl() {
  // Until the first entry the menu is that of a signed-out user.
  const account = shallowRef({ signedIn: false, employee: false, merchant: false })
  onEnter(() => (account.value = { signedIn: isSignedIn(), employee: isEmployee(), merchant: isMerchant() }))

  // A signed-in employee, for example, sees neither authorisations nor the password row, but keeps
  // the Bluetooth and sign-out rows.
  const entries = computed<MenuRow[]>(() => {
    const { signedIn, employee, merchant } = account.value
    return [
      { text: '关于', open: () => go('aboutVovudoru') },
      { text: '授权管理', open: () => go('authList'), hidden: !signedIn || employee },
      { text: '修改密码', open: () => go('updatePassWord'), hidden: !merchant },
      { text: '连接蓝牙', open: () => go('bluetoothMng') },
      { text: '退出登录', open: SignOut, hidden: !signedIn },
      { text: '登录', open: userLogin, hidden: signedIn, centred: true },
    ]
  })
  return { entries }
}

async function SignOut(): Promise<void> {
  const chosen = await chooseAction([{ name: '退出登录', danger: true }], '确定退出登录？')
  // Undefined means that the sheet was closed without a choice, and the login stays.
  if (chosen !== undefined) logoutUser()
}
