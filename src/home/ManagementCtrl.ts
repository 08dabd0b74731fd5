/*
 * Builds the menu of the user's own tab, with the account line above it. What it needs of the
 * session is copied into refs on entering the screen, and the menu is computed from the copied
 * merchant flag and the phone's features. A change of the session therefore reaches these refs at
 * the next entry.
 */
import { computed, shallowRef } from 'vue'
import { userLogin } from '@/account/userLogin'
import { goCloudspeakersConfig, goMerchantSettingMng, NaviInvoice } from '@/guards/guardedScreens'
import { phoneFeatures } from '@/platform/configuration'
import { isEmployee, isMerchant, isOwnPlatform, isSignedIn, user } from '@/session/user'
import type { MenuRow } from '@/ui/MenuList.vue'
import { go, nameScreen, onEnter } from '@/ui/navigation'
import { achieveServiceStatus, goAccountCenter, goPOSMng } from './merchantScreens'

export function ManagementCtrl() {
  nameScreen('我的')
  const signedIn = shallowRef(false)
  const merchant = shallowRef(false)
  const accountLine = shallowRef('')
  onEnter(() => {
    signedIn.value = isSignedIn()
    merchant.value = isMerchant()
    accountLine.value = nameAccount() || '暂无'
  })

  const entries = computed<MenuRow[]>(() => {
    // A merchant on a full terminal has all nine rows, an employee there five. Elsewhere three
    // remain for both: invoices, customer service and settings.
    const fullTerminal = phoneFeatures.intactMode && phoneFeatures.posTypeShow
    const manages = fullTerminal && merchant.value
    return [
      { text: '发票管理', icon: 'balance-list-o', open: NaviInvoice },
      { text: '消息配置', icon: 'chat-o', open: goMerchantSettingMng, hidden: !fullTerminal },
      { text: '商户配置', icon: 'shop-o', open: () => go('merchantSettingMng'), hidden: !manages },
      { text: '业务申请', icon: 'orders-o', open: achieveServiceStatus, hidden: !manages },
      { text: 'POS管理', icon: 'cashier-o', open: goPOSMng, hidden: !manages },
      { text: '商户账房', icon: 'gold-coin-o', open: goAccountCenter, hidden: !manages },
      { text: '云音箱配置', icon: 'volume-o', open: goCloudspeakersConfig, hidden: !fullTerminal },
      { text: '联系客服', icon: 'service-o', open: () => go('customerService') },
      { text: '设置', icon: 'setting-o', open: () => go('settingMng') },
    ]
  })
  return { signedIn, accountLine, entries, userLogin }
}

/** An employee's name is shown with the store. */
function nameAccount(): string | undefined {
  const { merchant_info, name, store_info, xml } = user()
  // The two platforms keep names in different fields. On the own platform, an employee Li of the
  // store East reads "East | Li", while a merchant is shown by the alias; on the other one, both
  // parts of an employee's line come from xml.
  if (isOwnPlatform()) return isEmployee() ? `${store_info?.storeName ?? ''} | ${name ?? ''}` : merchant_info?.aliasName
  return isEmployee() ? `${xml?.storemc ?? ''} | ${xml?.name ?? ''}` : name
}
