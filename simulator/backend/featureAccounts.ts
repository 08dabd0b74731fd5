/*
 * Builds the accounts that cover special cases: platforms, devices, service statuses, goods and
 * employees' rights. Each starts from an ordinary merchant's record, and the helpers lay
 * differences over it, in the record itself or in the data kept beside it. Employees are derived
 * from the account of their merchant, so that merchant has to exist first. A later spread wins
 * throughout, even with undefined: the merchant who hasn't applied for the invoice service passes
 * `configured: undefined` to remove the default of '2'.
 */
import { REFUSED_TAXPAYER_ID } from './invoiceService.ts'
import type { MerchantData } from './merchantData.ts'
import type { Account } from './shop.ts'
import { account, manager, NINGBO_ORGID, partner } from './signInAccounts.ts'
import { earlierApplications } from './taxDevice/applications.ts'
import { threeDevices } from './taxDevice/deviceList.ts'
import { bakeryGoods, firstGoods, manyGoods, oilGoods, triggerGoods } from './taxDevice/goods.ts'

/**
 * An employee's rights as app codes; leaving one out of the list given to `employee` withholds it.
 */
const ALL_RIGHTS = ['system_invoice', 'system_pay', 'system_order']

/** A merchant with a tax-control box, unless the data names another device. */
const merchant = (about: string, record: Record<string, any>, data: MerchantData = {}) =>
  account(about, record, { merchant: { configured: '2', ...data } })

/**
 * Returns a copy and leaves the given record alone. The info is merged one level down, which a
 * plain spread of the record would replace as a whole. Fields outside merchant_info, such as tag,
 * have to be spread separately.
 */
const withInfo = (record: Record<string, any>, info: Record<string, unknown>) => ({
  ...record,
  merchant_info: { ...record.merchant_info, ...info },
})

/**
 * Takes over the merchant's ids, tag and info but no other field of their record, so the owner's
 * personal data doesn't leak into the employee's. The store's fields follow the defaults, so
 * `isManager: 1` in them makes a store manager.
 */
function employee(of: Account, phone: string, id: number, name: string, rights: string[], store: Record<string, any>) {
  const { merchantId, channelId, tag, merchant_info } = of.record
  const person = { departID: 101, id, name, phone, tel: phone, isenable: 1 }
  const employee_roles = rights.map((appcode) => ({ appcode }))
  const store_info = { isManager: 0, storeStatus: 0, ...store }
  return { merchantId, channelId, tag, merchant_info, ...person, storeId: store.storeId, store_info, employee_roles }
}

/** A merchant who is known on the partner's platform too, and has devices of every kind. */
function withSeveralDevices(about: string, phone: string, owner: string, shop: string, platformCode: string) {
  // Derives ids from the phone's last four digits: 13800000121 gives the partner id 800121 and the
  // terminal number 661811300121. Phones passed here must therefore differ in those digits.
  const record = withInfo(manager(phone, owner, shop), { qdMerchantId: Number(`80${phone.slice(-4)}`) })
  const terminals = threeDevices(record.merchant_info.nsrsbh, `66181130${phone.slice(-4)}`, shop)
  return merchant(about, record, { platformCode, device: { terminals, applications: earlierApplications() } })
}

/** One account for each kind of invoice platform, device, service status and right. `first` is the first merchant. */
export function featureAccounts(first: Account): Account[] {
  // Kept in a variable because the employee at the end of the list is derived from this same
  // account.
  const onPlatform11 = merchant(
    'own platform 11, a tax server with every type',
    withInfo(manager('13800000021', '沈舟', '三江烟酒行'), { qdMerchantId: 800421 }),
    {
      platformCode: '11',
      configured: '0',
      device: { types: ['026', '007', '004', '025', '028'] },
    },
  )
  // Shared by the two employees of the first merchant. The manager's id 9003 is that of the store
  // manager below, so the two must change together.
  const firstStore = { storeId: 301, storeName: '晨光便利店（灵桥店）', manager: 9003 }
  const rizi = withInfo(manager('13800000023', '顾平', '金陵文具店'), { qdMarked: 1, qdMerchantId: 800423 })

  // Phones identify the accounts at sign-in, so a new account needs one that isn't taken on its
  // platform. Data left out falls back to defaults: without a `pay` status, for example,
  // accounts.ts treats the payment service as having status 6, whereas the 98 given here yields no
  // payment number.
  return [
    onPlatform11,
    merchant('own platform 10', manager('13800000022', '韩冬', '月湖眼镜店'), { platformCode: '10' }),
    merchant('RIZI merchant, own platform', { ...rizi, tag: 'rizi' }, { platformCode: '3', configured: '0' }),
    merchant(
      "the partner's, shares a tax server in Ningbo",
      partner('13800000024', '江厦干货行', '叶青', '91330200MA2DEMO24Y', NINGBO_ORGID),
      { configured: '0', device: { userType: '0' } },
    ),
    merchant('invoices 3 % goods at the reduced 1 %', manager('13800000025', '唐果', '南塘糕点铺'), {
      device: { xsl: 1, goods: bakeryGoods() },
    }),
    merchant(
      `hasn't applied for the invoice service (the taxpayer id ${REFUSED_TAXPAYER_ID} is refused)`,
      withInfo(manager('13800000026', '陆新', '新禾米店'), { nsrsbh: null }),
      { configured: undefined, statuses: { ticket: 98 } },
    ),
    merchant('invoices on a SIM-key device', { ...manager('13800000027', '高远', '远行客栈'), tag: 'simkey' }),
    merchant('no payment service, restricted from invoicing', manager('13800000028', '白露', '白露洗衣店'), {
      statuses: { pay: 98 },
      invoiceStatus: '1',
    }),
    merchant('take-out opens with the first binding', manager('13800000052', '田甜', '甜田面馆'), {
      statuses: { third: 98 },
    }),
    merchant('amounts above 5,000 are over the limit', manager('13800000029', '金满', '金满家电行'), {
      device: { limitPerInvoice: 5000, goods: [...firstGoods(), ...triggerGoods()] },
    }),
    account(
      'employee of the first without the invoice right',
      employee(first, '13800000030', 9004, '王小川', ['system_pay', 'system_order'], firstStore),
    ),
    account(
      'store manager of the first',
      employee(first, '13800000031', 9003, '赵敏', ALL_RIGHTS, { ...firstStore, isManager: 1 }),
    ),
    merchant('has 2,000 goods, platform 10', manager('13800000040', '万千', '万象茶叶批发'), {
      platformCode: '10',
      device: { goods: manyGoods() },
    }),
    withSeveralDevices('applies for invoice stock, with several devices', '13800000121', '柳青', '柳汀文体用品', '3'),
    withSeveralDevices('platform 11, buys invoices into three terminals', '13800000122', '江潮', '江潮海产行', '11'),
    merchant(
      'sells refined oil',
      { ...manager('13800000032', '石磊', '东环加油站'), tag: 'cpy' },
      { device: { goods: oilGoods() } },
    ),
    merchant(
      "the partner's, prints paper invoices through a PC",
      partner('13800000034', '鼓楼文印社', '章印', '91330200MA2DEMO34Y'),
      { configured: '0' },
    ),
    account(
      'employee of 13800000021: issues invoices',
      employee(onPlatform11, '13800000033', 9033, '苏晴', ALL_RIGHTS, {
        storeId: 321,
        storeName: '三江烟酒行（天一店）',
        manager: 9321,
      }),
    ),
  ]
}
