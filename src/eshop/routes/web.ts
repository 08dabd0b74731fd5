const route = (page: string) => `../${page}/index.html`

/** The addresses of the mall's pages, relative to any of them. */
export const webRoutes = {
  SearchPage: route('searchSku'),
  SkuDetail: route('skuDetail'),
  SubmitOrder: route('submitOrder'),
  Cart: route('cart'),
  Orders: route('orders'),
  Applications: route('applicationlist'),
  Tabbar: [route('homepage'), route('cart'), route('userCenter')],
} as const
