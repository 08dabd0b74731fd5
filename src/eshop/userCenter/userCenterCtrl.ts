/*
 * Supplies the user page with the signed-in user's name beside a fixed logo, and with the ways to
 * the order list, whole or by pay status. The name arrives after the page is set up, so the user
 * is undefined at first.
 */
import { shallowRef } from 'vue'
import { BasePost } from '../api/BasePost'
import { push } from '../routes/navigator'
import { webRoutes } from '../routes/web'
import logo from './logo.svg'

export function userCenterCtrl() {
  const userInfoLocal = shallowRef<{ name: string; thumbnail: string }>()
  void BasePost.getLoginUserInfo().then((user) => (userInfoLocal.value = user && { name: user.name, thumbnail: logo }))

  return {
    userInfoLocal,
    /** Each stands at the position of its pay status. */
    orderIconItems: [
      { title: '待支付', src: 'pending-payment' },
      { title: '已支付', src: 'paid' },
    ],
    onClickAllOrders: () => push(webRoutes.Orders),
    // Status 1, the position of the paid orders, opens the order list with "?status=1".
    onClickOrdersItem: (status: number) => push(`${webRoutes.Orders}?status=${status}`),
  }
}
