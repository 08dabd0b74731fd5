import { encode } from '@/services/backend/formEncoding'
import { isFirstTap, isWebAddress, openInApp } from '@/services/openAddress'
import { back, open, screens, type Visit } from '@/ui/navigation'
import { getCurrentParams } from '../include/base-url'
import { webRoutes } from './web'

/** A route, a packaged address, or a link of the back end to the mall. */
const MALL_PAGE = /^(?:\.\.|\/?eshop|https?:\/\/[^?#]+\/durudovazudo)\/(\w+\/index\.html)(\?.*)?$/

/** The route and the screen parameters of a mall address. */
export function pageAt(address: string) {
  const [, page, search = ''] = MALL_PAGE.exec(address) ?? []
  return page ? { route: `../${page}`, params: { search, query: getCurrentParams(address) } } : undefined
}

export const pageAddress = ({ name, params }: Visit) => `${name}${params.search}`

/** Opens a mall page above the current one. Any other address opens nothing. */
export function push(address: string): void {
  const page = pageAt(address)
  if (page) void open(page.route, page.params)
}

export const pushWithId = (route: string, id = '') => push(`${route}?id=${encode(id)}`)

/** Closes the current page, unless it is the first. */
export const pop = (animated = true) => back(1, { slides: animated })

/** Returns to the tab's page where it is open already. */
export function showTab(index: number): void {
  const route = webRoutes.Tabbar[index]
  const at = screens.all.map(({ name }) => name).lastIndexOf(route ?? '')
  if (at >= 0) void back(screens.all.length - 1 - at)
  else if (route) push(route)
}

/** Follows a link that came from outside. */
export function openLink(url: string): void {
  if (pageAt(url)) push(url)
  else if (isWebAddress(url) && isFirstTap(url)) openInApp(url)
}
