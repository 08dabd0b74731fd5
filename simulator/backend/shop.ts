import { alipayLedger } from './alipay.ts'
import { featureAccounts } from './featureAccounts.ts'
import type { MerchantData } from './merchantData.ts'
import { deliveryBook } from './orders/deliveries.ts'
import { firstOrders } from './orders/firstOrders.ts'
import { ledger } from './payments/ledger.ts'
import { signInAccounts } from './signInAccounts.ts'
import { configuredDevices } from './taxDevice/configured.ts'
import { threeDevices } from './taxDevice/deviceList.ts'
import { taxDevices } from './taxDevice/taxDevices.ts'
import { firstTaxOfficeRecords } from './taxOfficeRecords.ts'

/** One account that can sign in. `record` is the back end's response for it. */
export interface Account {
  /** A description for the developer who picks a test account. */
  about: string
  phone: string
  password: string
  platform: 'own' | 'partner'
  /** How many wrong passwords there were since the last login. */
  failures?: number
  /** The ids of the phones that may sign in; without a list, any phone may. */
  phones?: string[]
  merchant?: MerchantData
  record: Record<string, any>
}

const PASSWORD = 'demo2026'

const merchantInfo = {
  merchantid: 1000101,
  name: '晨光便利店',
  aliasName: '晨光',
  nsrsbh: '91330200MA2DEMO01X',
  email: 'owner@example.com',
  cellPhone: '13800000001',
  province: 33,
  city: 3302,
  address: '海曙区灵桥路 8 号',
  hasCert: 1,
  protoVersion: '1.2',
  channelId: 7,
  operatorId: 501,
  qdMarked: 0,
  qdMerchantId: '',
}

/**
 * Settings by name, of a merchant under its id and of a store under "store" and its id. The first merchant has chosen
 * a tax device, for the store as well.
 */
function firstSettings(): Record<string, Record<string, string>> {
  const vovudoru_invoice_device = JSON.stringify({
    jsbh: `${merchantInfo.nsrsbh}~~01`,
    devicetype: '2',
    sblx: '0',
    nsrsbh: merchantInfo.nsrsbh,
    fplxes: ['026', '007', '004'],
    nsrmc: '宁波晨光便利店有限公司',
    sksbbh: '661811300101',
  })
  return {
    1000101: {
      vovudoru_invoice_device,
      vovudoru_trans_notify: '1',
      vovudoru_new_order: '1',
      auto_order: '2',
      auto_delivery: '0',
      auto_delivery_fee: '',
      auto_delivery_way: '',
      receipts_print_num: '1',
      auto_invoice_time: '15',
      auto_invoice_memo: '请在小票有效期内扫码开票',
    },
    'store 301': { vovudoru_invoice_device },
  }
}

/** A user of the tea house, as the partner's platform returns it. */
const teaHouse = (username: string, departID: 100 | 101, person: Record<string, unknown>, rights: string[]) => {
  const [name, nsrsbh] = ['海风茶馆', '91330200MA2DEMO03Y']
  const group = rights.map((appcode) => ({ appcode }))
  const output = { orgid: '1304221336041777', orgname: name, nsrsbh, username, ...person, list: { group } }
  return { qdMerchantId: 800301, departID, name, username, nsrsbh, phone: username, tag: '', xml: { body: { output } } }
}

/** The shops that the simulated world begins with. */
export function openShop() {
  const accounts: Account[] = [
    {
      about: 'merchant, own platform',
      phone: '13800000001',
      password: PASSWORD,
      platform: 'own',
      merchant: { device: { terminals: threeDevices(merchantInfo.nsrsbh, '661811300101') } },
      record: {
        merchantId: 1000101,
        departID: 100,
        id: 9001,
        name: '陈晨',
        phone: '13800000001',
        tel: '13800000001',
        email: 'owner@example.com',
        channelId: 7,
        channel_info: { invoicePlat: 1 },
        structID: 11,
        userId: '9001',
        tag: '',
        merchant_info: merchantInfo,
      },
    },
    {
      about: 'employee of the first: payments; no invoice menu on platform 1',
      phone: '13800000002',
      password: PASSWORD,
      platform: 'own',
      record: {
        merchantId: 1000101,
        departID: 101,
        id: 9002,
        name: '李小雨',
        phone: '13800000002',
        tel: '13800000002',
        storeId: 301,
        store_info: { storeId: 301, storeName: '晨光便利店（灵桥店）', isManager: 0, manager: 9003, storeStatus: 0 },
        employee_roles: [{ appcode: 'system_invoice' }, { appcode: 'system_pay' }],
        isenable: 1,
        channelId: 7,
        tag: '',
        merchant_info: merchantInfo,
      },
    },
    {
      about: "merchant, partner's platform",
      phone: '13800000003',
      password: PASSWORD,
      platform: 'partner',
      record: teaHouse('13800000003', 100, { storeid: 'null', storemc: '', userid: 70301, name: '周海' }, []),
    },
    {
      about: 'employee of the third: invoices and orders',
      phone: '13800000004',
      password: PASSWORD,
      platform: 'partner',
      record: teaHouse(
        '13800000004',
        101,
        { storeid: 40301, storemc: '海风茶馆（老外滩店）', userid: 70302, name: '吴帆' },
        ['system_invoice', 'system_order'],
      ),
    },
    ...signInAccounts(),
  ]
  accounts.push(...featureAccounts(accounts[0]!))
  const devices = taxDevices(accounts)
  return {
    accounts,
    settings: { ...configuredDevices(accounts), ...firstSettings() },
    taxDevices: devices,
    taxOfficeRecords: firstTaxOfficeRecords(accounts),
    orders: firstOrders(),
    deliveries: deliveryBook(),
    alipay: alipayLedger(),
    /** Placed since the start, paid or not. */
    mallOrders: [] as { merchantId: string; specID: string; settlementID: string }[],
    payments: ledger((merchantId) => devices.find({ merchantId })?.invoices ?? []),
  }
}

export type Shop = ReturnType<typeof openShop>
