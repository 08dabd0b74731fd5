/*
 * Tests ordering a POS device from the product list and paying for it, then the records of such
 * orders. An application is checked on the screen, sent to ORDER, and then paid through the
 * simulated Alipay app, whose behaviour a test sets beforehand. What happens to the dialog depends
 * on the outcome: it stays open when the user can try again, and closes after success or an
 * unknown result. The counts of orders and payments show that nothing is sent twice.
 */
import { describe, expect, test } from 'vitest'
import {
  backend,
  fillIn,
  lastTo,
  lost,
  openScreen,
  phone,
  pick,
  screenName,
  seen,
  settled,
  tap,
  tapRow,
  told,
  typed,
} from '../world'
import { chooseAlipay, counts, holdAlipay, openAs, ORDER, OWN, ownFields, PARTNER, PAY_INFO, tapCard } from './helpers'

const RECORDS = '/api/user/pos/applyMngForApp'
const STORE = '配送门店名称'
/**
 * The keys are the labels of the dialog, so fillIn can use the object as it is. Each field is
 * filled, and a test then spoils the ones it is about.
 */
const FORM = {
  顾客名称: '晨光',
  联系人: '陈晨',
  联系电话: '19900000001',
  配送地址: '灵桥路',
  申请数量: '3',
  备注: '上午',
}

/**
 * Searches the text of the whole document, so it holds for a dialog on top of any screen.
 */
const isDialogShown = (title = '新建POS申请') => seen().includes(title)

async function fillApplication(login = OWN): Promise<void> {
  await openAs(login, 'productList')
  await tapCard('扫码盒')
  await fillIn(FORM)
}

describe('the application', () => {
  // The two logins differ in what they know about the merchant: the second has no channel or user,
  // which are sent as empty text, and its login serves as userEmail.
  test.each([
    [
      OWN,
      {
        merchantId: '1000101',
        channelId: '7',
        userId: '9001',
        salemanname: '晨光便利店',
        userEmail: 'owner@example.com',
      },
    ],
    [PARTNER, { merchantId: '800301', channelId: '', userId: '', salemanname: '海风茶馆', userEmail: PARTNER }],
  ])('of %s is ordered, paid to the cent and listed', async (login, merchant) => {
    await openAs(login, 'tab.management')
    await tap('POS管理')
    await tap('POS申请')
    expect(seen()).toContain('智能POS带打印机')
    expect(seen()).not.toMatch(/热敏打印纸|短信通知/)
    expect(ownFields('/api/user/stores/mng')).toEqual({
      merchantid: merchant.merchantId,
      storeStatus: '2',
      pageSize: '100',
    })
    await tapCard('扫码盒')
    await fillIn(FORM)
    await tap('提交')
    expect(await told('支付宝支付')).toBe('温馨提示: 申请成功')
    // No store was picked, so storeId is 'default' and the address is the one typed by hand.
    expect(ownFields(ORDER)).toEqual({
      ...merchant,
      operationType: 'New',
      payMethod: 'offline',
      dataFrom: '1',
      storeId: 'default',
      customerName: '晨光',
      contacts: '陈晨',
      mobile: '19900000001',
      address: '灵桥路',
      number: '3',
      comments: '上午',
      productID: '102',
      specID: '1021',
      categoryID: '1',
      productName: '扫码盒',
      spec: 'USB 接口',
      exchange: '1',
      commission: '0.00',
    })
    // Three pieces at 99.90 make 299.70. The amount is text with both decimals, and the record
    // below must show the same sum.
    expect(lastTo(PAY_INFO)).toMatchObject({ srcAmt: '299.70', goods_desc: '扫码盒', memo: 'USB 接口' })
    expect(isDialogShown()).toBe(false)

    await openScreen('posApplyQuery')
    expect(ownFields(RECORDS)).toEqual({
      orderID: '',
      page: '1',
      pageSize: '20',
      type: '1',
      merchantId: merchant.merchantId,
    })
    expect(seen()).toContain('3 299.70 待发货')
  })

  test('checks the phone first, then every field, and keeps only a whole number above 0', async () => {
    await fillApplication()
    // The remark is blank at the same time, yet the phone is told first. Once the phone is right,
    // the blank remark alone stops the order: a space counts as empty.
    await fillIn({ 联系电话: '12900000001', 备注: ' ' })
    expect(await told('提交')).toBe('温馨提示: 请填写正确手机号码')
    await fillIn({ 联系电话: FORM.联系电话 })
    expect(await told('提交')).toBe('温馨提示: 请填写完整信息')
    // Everything from the first character that cannot belong to the number is cut, and so are a
    // leading sign and zeros: 2.5 gives 2, -3台 gives 3, and 00 leaves nothing.
    for (const [text, kept] of Object.entries({ '10': '10', '007': '7', '2.5': '2', '-3台': '3', '00': '' })) {
      await fillIn({ 申请数量: text })
      expect(typed('申请数量')).toBe(kept)
    }
    expect(counts().orders).toBe(0)
  })

  // Covers zero as number and text, a negative price, a missing one and words. Each must be
  // stopped before the order is sent, or an order would exist that cannot be paid.
  test.each([0, '0.00', -99.9, null, undefined, '面议'])(
    'of a product whose price is %j is not ordered',
    async (price) => {
      const product_info = { productID: 102, productName: '扫码盒', categoryID: 1 }
      backend.answer('/api/user/product/list', {
        code: 0,
        rows: [{ product_info, specID: 1021, spec: 'USB 接口', price }],
      })
      // Comes after the replaced answer, because opening the product list loads the prices.
      await fillApplication()
      expect(await told('提交')).toBe('温馨提示: 订单信息不完整，无法支付')
      expect(counts().orders).toBe(0)
    },
  )

  test('a store fills the address, and each opening starts empty', async () => {
    backend.fail('/api/user/stores/mng')
    await fillApplication()
    backend.restore()
    await tap('加载失败，点击重试')
    await pick(STORE, '晨光便利店（鼓楼店）')
    // The store replaces the name and phone typed before, while the remark is not the store's and
    // stays.
    expect([typed('顾客名称'), typed('联系电话'), typed('备注')]).toEqual([
      '晨光便利店（鼓楼店）',
      '13900000101',
      '上午',
    ])
    await tap('提交')
    expect(lastTo(ORDER)).toMatchObject({ storeId: '302', contacts: '店长' })
    // Leaving the choice of payment keeps the dialog open, so its store can be changed again.
    await told('取消')
    await pick(STORE, '自定义配送门店地址')
    expect(typed('配送地址')).toBe('')

    // The back key closes the dialog and not the screen below it. The next opening has an empty
    // remark, so nothing is carried over to another product.
    phone.pressBack()
    await settled()
    expect([isDialogShown(), await screenName()]).toEqual([false, 'productList'])
    await tapCard('标准版')
    expect(typed('备注')).toBe('')
  })

  test('stays open after a refusal, a lost order and a failed payment, and closes on an unknown one', async () => {
    await fillApplication()
    backend.answer(ORDER, { code: 1, des: '库存不足' })
    expect(await told('提交')).toBe('温馨提示: 库存不足')
    backend.answer(ORDER, lost)
    // A lost answer leaves open whether the order exists, so the message points to the records
    // instead of calling it a failure.
    expect(await told('提交')).toMatch(/订单可能已生成.*POS申请查询/)
    backend.restore()
    phone.alipayApp.does = 'fails'
    await tap('提交')
    expect(await told('支付宝支付')).toBe('支付失败: 订单支付失败')
    expect(typed('备注')).toBe('上午')

    phone.alipayApp.does = 'doesNotKnow'
    await tap('提交')
    expect(await told('支付宝支付')).toMatch(/^支付结果: 暂时无法确认.*POS申请查询/)
    // Four orders were sent: the refused, the lost, the one with the failed payment and the one
    // with the unknown result. The last two got as far as a payment.
    expect([isDialogShown(), counts()]).toEqual([false, { orders: 4, payments: 2 }])
  })

  test('is sent once, and its late result leaves a newer dialog open', async () => {
    await fillApplication()
    // Both answers are held: the order, so that the second tap falls into the time of waiting, and
    // the payment, so that its result comes after the first dialog is closed.
    const [release, answer] = [backend.hold(ORDER), holdAlipay()]
    await tap('提交')
    await tap('提交')
    release()
    await settled()
    await chooseAlipay()
    await tap('返回')
    await tapCard('标准版')
    await fillIn(FORM)
    // The first payment is still running, so this tap sends no order and the counts stay at one
    // each. Its late success, status 9000, is told but must not close this newer dialog.
    await tap('提交')
    await answer('9000')
    expect(await told()).toBe('温馨提示: 申请成功')
    expect([isDialogShown(), counts()]).toEqual([true, { orders: 1, payments: 1 }])
  })
})

describe('the records', () => {
  test('offer "付款" only for an unpaid one, which shows as paid at once', async () => {
    await openAs(OWN, 'posApplyQuery')
    await tapRow('已取消')
    expect(seen()).toMatch(/门店名称 暂无.*退单原因 商户取消/)
    expect(seen()).not.toContain('付款')
    await tap('返回')

    await tapRow('待支付')
    expect(seen()).toContain('退单原因 /')
    await tap('付款')
    // After a cancelled payment the details stay open, so 付款 can be tapped again right away.
    expect(await told('取消')).toBe('支付失败: 已取消支付')
    await tap('付款')
    expect(await told('支付宝支付')).toBe('支付结果: 支付成功')
    expect([isDialogShown('订单详情'), backend.shop.alipay.isPaid(700005)]).toEqual([false, true])
    expect(seen()).toContain('99.90 待发货')
    // The one request is the first load. The row changes to 待发货 on the screen itself, without the
    // list being loaded again.
    expect(backend.sentTo(RECORDS)).toHaveLength(1)
  })

  test('offer no second payment after an unknown result', async () => {
    await openAs(OWN, 'posApplyQuery')
    phone.alipayApp.does = 'doesNotKnow'
    await tapRow('待支付')
    await tap('付款')
    await told('支付宝支付')
    // The unknown result is shown in the row itself. The details still open but without 付款, since
    // the first payment may have gone through.
    await tapRow('结果未知')
    expect(isDialogShown('订单详情')).toBe(true)
    expect(seen()).not.toContain('付款')
  })
})
