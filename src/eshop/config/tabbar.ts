export interface MallTabItem {
  /** The position in `webRoutes.Tabbar`; in the tab shell, that in the shell's own list. */
  index: number
  title: string
  titleColor?: string
  icon?: string
  image: string
  selectedImage: string
}

export const selectedColor = 'rgb(216, 30, 6)'
export const unselectedColor = '#646464'

export const HOME_TAB = { index: 0, title: '首页', image: 'wap-home-o', selectedImage: 'wap-home' }
export const CART_TAB = { index: 1, title: '购物车', image: 'cart-o', selectedImage: 'cart' }
export const MINE_TAB = { index: 2, title: '我的', image: 'user-o', selectedImage: 'user' }

/** A page's tab list, with its own tab marked. */
export const tabsOf = (current: MallTabItem, tabs: MallTabItem[] = [HOME_TAB, MINE_TAB]): MallTabItem[] =>
  tabs.map((tab) =>
    tab === current ? { ...tab, icon: tab.selectedImage, titleColor: selectedColor } : { ...tab, icon: tab.image },
  )
