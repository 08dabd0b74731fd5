/** What the mall says in toasts, alerts and confirms. */
export const PopupTitle = {
  Delete_Cart_Sku: '确定要删除这个商品么？',
  Join_Cart_Success: '已成功添加到购物车',
  NetworkException: '网络异常，请稍后重试',
  NotSignedIn: '请先登录，再进入商城',
  SkuSearchEmptyContent: '请输入搜索内容',
  SkuSearchEmptyResult: '没有搜索到商品信息',
  OrderNoGoods: '没有可结算的商品，请返回重新选择',
  OrderUnknown: '未收到下单结果，订单可能已经生成。请先到商城“我的订单”中查看，不要重复下单',
  OrderIncomplete: '订单信息不完整，暂时无法支付，请刷新后重试',
  OrderNotPaid: '订单已提交，可在我的订单中继续支付',
  OrderPaySucesss: '支付成功',
  OrderPayFail: '支付失败，是否重新支付',
  OrderPayFailNoRetry: '支付失败，请在我的订单中查询该订单点击继续支付',
  OrderPayFailMoreTime: '支付失败次数过多，请在我的订单中查询该订单点击继续支付',
  OrderPayUnknown: '暂时无法确认支付结果，请稍后在我的订单中查看，不要重复支付',
}
