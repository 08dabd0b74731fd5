/*
 * Registers the take-out order and delivery screens with their settings. An order's detail
 * receives only the id of the order, while a delivery travels as a whole `ListedDelivery` record.
 */
import type { ListedDelivery } from '@/orders/delivery/deliveryOrder'
import type { Period } from '@/reportList/period'
import { param, screen } from '@/ui/navigation'
import { text } from './params'

/**
 * The two settings screens lie under `/tab/`, yet their keys lack that part and they don't set
 * `tab`. `expressDetail` and `createNewOrder` declare the same `expressInfo`, so one record fits
 * both.
 */
export const ordersStates = {
  orderListView: screen('/orderListView', () => import('@/orders/takeOut/templates/tab-orderListView.vue'), {
    params: { queryType: param<Period>() },
  }),
  orderDetailsView: screen('/orderDetailsView', () => import('@/orders/takeOut/templates/tab-orderDetailsView.vue'), {
    params: { unionOrderId: text },
  }),
  expressConfig: screen('/tab/expressConfig', () => import('@/orders/settings/templates/expressConfig.vue')),
  expressManage: screen('/expressManage', () => import('@/orders/delivery/templates/expressManage.vue')),
  expressDetail: screen('/expressDetail', () => import('@/orders/delivery/templates/expressDetailsView.vue'), {
    params: { expressInfo: param<ListedDelivery>() },
  }),
  takeOutConfig: screen('/tab/takeOutConfig', () => import('@/orders/settings/templates/takeOutConfig.vue'), {
    keep: true,
  }),
  createNewOrder: screen('/createNewOrder', () => import('@/orders/delivery/templates/createNewOrder.vue'), {
    params: { expressInfo: param<ListedDelivery>() },
  }),
}
