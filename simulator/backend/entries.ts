/*
 * Serves the home page's entries with their icons and remembers which of them a merchant has
 * switched. Entries are shared constants with a default visibility; a merchant's choices are kept
 * separately, as a set of departures from that default. The list combines the two, and each edit
 * flips one entry.
 */
import type { Subject } from './subject.ts'

/**
 * The drawing has to be encoded: a bare "#", as in the colours, would start a URL fragment and cut
 * the image short. Drawings contain just the shapes, on a 48 by 48 grid; the surrounding group
 * sets stroke, width and round ends.
 */
const icon = (drawing: string, ground = '#e8f0fd', line = '#1f6feb') =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48"><rect width="48" height="48" rx="15" fill="${ground}"/><g fill="none" stroke="${line}" stroke-width="2.6" stroke-linecap="round" stroke-linejoin="round">${drawing}</g></svg>`,
  )}`

/** For the two that a shop taps all day. */
const dailyIcon = (drawing: string) => icon(drawing, '#1f6feb', '#fff')

const RECEIPT = '<path d="M15 11h18v26l-4.5-3-4.5 3-4.5-3-4.5 3zM20 19h8M20 25h8"/>'
const WALLET = '<path d="M11 17h26v19H11zM11 17l19-6v6M30 26.5h7"/>'
const BAG = '<path d="M13 18h22l2 19H11zM18 22v-5a6 6 0 0 1 12 0v5"/>'
const SHIELD = '<path d="M24 10l12 4v9c0 8-5 13-12 16-7-3-12-8-12-16v-9zM18.5 24l4 4 7-8"/>'
const SCOOTER =
  '<circle cx="15" cy="33" r="4"/><circle cx="34" cy="33" r="4"/><path d="M19 33h11l-3-19h-4M10 26h10M10 18h9v8h-9z"/>'
const STORE = '<path d="M12 21l3-9h18l3 9zM14 21v15h20V21M21 36v-8h6v8"/>'
const CODE = '<path d="M12 12h9v9h-9zM27 12h9v9h-9zM12 27h9v9h-9zM27 27h4v4M36 27v9h-9v-1"/>'
const CARD = '<path d="M15 10h18v23H15zM11 38h26M24 33v5M20 17h8v8h-8z"/>'
const SEARCH = '<circle cx="22" cy="22" r="9"/><path d="M29 29l8 8M18.5 22l3 3 4.5-5"/>'
const FORM = '<path d="M14 11h20v26H14zM19 18h10M19 27l4 4 6-7"/>'
const SCALES = '<path d="M24 11v26M17 37h14M13 16h22M13 16l-4 10h8zM35 16l-4 10h8z"/>'
const AWNING =
  '<path d="M11 20l3-8h20l3 8a4.3 4.3 0 0 1-8.6 0 4.3 4.3 0 0 1-8.8 0 4.3 4.3 0 0 1-8.6 0zM14 25v11h20V25M21 36v-6h6v6"/>'
/**
 * The lines are almost without length, so their round ends make them appear as dots. The wider
 * stroke set here overrides the group's.
 */
const DOTS = '<path d="M15 24h.01M24 24h.01M33 24h.01" stroke-width="5"/>'

/** "更多" brings out those that are hidden at first. */
const ENTRIES = [
  { name: '开票', link: 'local:openInvoice', icon: dailyIcon(RECEIPT), isFixed: 1 },
  { name: '收银', link: 'local:openCash', icon: dailyIcon(WALLET), simpleSupport: 1 },
  { name: '外卖订单', link: 'local:openOrder', icon: icon(BAG), simpleSupport: 1 },
  { name: '设备检测', link: 'local:openCheck', icon: icon(SHIELD) },
  { name: '同城配送', link: 'local:expressManage', icon: icon(SCOOTER), simpleSupport: 1, visible: 0 },
  { name: '自助开票', link: 'local:invoiceSelfService', icon: icon(CODE) },
  { name: '发票业务', link: 'local:applyForInvoiceBusiness', icon: icon(FORM), visible: 0 },
  { name: '绑定码牌', link: 'local:bindQR', icon: icon(CARD), simpleSupport: 1, visible: 0 },
  { name: '发票查验', link: 'local:Fpcy', icon: icon(SEARCH) },
  { name: '配送配置', link: 'local:goExpressConfig', icon: icon(STORE), simpleSupport: 1, visible: 0 },
  { name: '法律服务', link: 'local:legalValueAdd', icon: icon(SCALES), visible: 0 },
  {
    name: '商城',
    link: 'https://mall.example.com/durudovazudo/homepage/index.html',
    pageTitle: '商城',
    icon: icon(AWNING, '#fdebe8', '#d81e06'),
  },
  { name: '更多', link: 'local:onClickEditAppEntry', icon: icon(DOTS), isFixed: 1 },
]

/** The home page's entries, which each merchant shows or hides. */
export const entries: Subject = () => {
  // Holds the entries whose visibility is the opposite of their default. A merchant who changed
  // nothing has no members in it.
  const switched = new Set<string>()
  // Joining both ids as text makes a number and its string form equal, so an id that arrives as
  // "5" matches the 5 computed for the list.
  const place = (merchantId: unknown, entryId: unknown) => `${merchantId}/${entryId}`

  // An entry's id is its position plus one, so reordering ENTRIES would attach merchants' choices
  // to other entries. An entry's own fields follow the defaults and replace them, while visible is
  // computed last. Entry 5 is hidden by default (0); once switched, it is sent as 1 - 0 = 1.
  return {
    '/api/mall/entry/list': ({ merchantId }) => ({
      code: 0,
      rows: ENTRIES.map(({ visible = 1, ...entry }, at) => ({
        entryId: at + 1,
        isFixed: 0,
        simpleSupport: 0,
        pageTitle: '',
        channelID: '',
        ...entry,
        visible: switched.has(place(merchantId, at + 1)) ? 1 - visible : visible,
      })),
    }),
    '/api/mall/entry/edit': ({ merchantId, entryId }) => {
      const entry = place(merchantId, entryId)
      // Deleting reports whether the entry was there. If it wasn't, it is added, so a second edit
      // restores the default.
      if (!switched.delete(entry)) switched.add(entry)
      return { code: 0 }
    },
  }
}
