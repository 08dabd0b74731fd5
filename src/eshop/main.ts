/*
 * Starts the mall: registers the `index.vue` of each page folder as a screen, mounts the shell and
 * opens the page named by the address. An address that names no mall page opens none.
 */
import '@/ui/vant.css'
import '@/ui/theme.css'
import './mall.css'
import { createApp } from 'vue'
import { param, screen, startStack, type Screen } from '@/ui/navigation'
import { followHistory } from '@/ui/navigation/history'
import { guardTaps } from '@/ui/tapGuard'
import type { Query } from './include/base-url'
import MallPageShell from './MallPageShell.vue'
import { pageAddress, pageAt } from './routes/navigator'
import { webRoutes } from './routes/web'

const pages: Record<string, Screen> = {}
for (const [file, load] of Object.entries(import.meta.glob('./*/index.vue'))) {
  // './orders/index.vue' becomes '../orders/index.html'. `pageAt` returns routes in this form, so
  // the two must stay alike.
  const route = `.${file.replace(/vue$/, 'html')}`
  const params = { query: param<Query>(), search: '' }
  pages[route] = screen(route, load, { params, keep: true, tab: webRoutes.Tabbar.some((tab) => tab === route) })
}

createApp(MallPageShell).mount('#root')
guardTaps()
followHistory(pageAddress)

/**
 * Cuts the path down to its last folder and file: '/a/eshop/orders/index.html' becomes
 * '../orders/index.html'.
 */
const first = pageAt(location.pathname.replace(/^.*\/(?=\w+\/index\.html$)/, '../') + location.search)
if (first) void startStack(pages, first.route, first.params)
