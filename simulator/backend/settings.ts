/*
 * Reads and writes named settings in the shop's one `settings` record. A store's key is "store "
 * and its id, which keeps it apart from the merchant ids.
 */
import type { Subject } from './subject.ts'

/** The ways that an order can be sent out with automatically. */
const DELIVERY_WAYS = { 1: '达达配送', 2: '蜂鸟配送', 5: '顺丰配送' }

/** What the server keeps for merchants and stores, by name. */
export const settings: Subject = ({ settings }) => {
  // The first access, even a read, stores an empty record. What comes back is the stored record
  // itself, so assigning to it lasts.
  const of = (owner: string) => (settings[owner] ??= {})
  // A change is one name with its value, or a whole `update`, which then wins. The name
  // 'auto_order' with '2' becomes { auto_order: '2' }; other settings stay.
  const write = (owner: string, { name, value, update = { [name]: value } }: Record<string, any>) => ({
    code: 0,
    data: Object.assign(of(owner), update),
  })
  return {
    '/api/posPlat/merchant/config': ({ merchant_id }) => ({ code: 0, data: of(merchant_id), res: DELIVERY_WAYS }),
    '/api/posPlat/merchant/queryconfig': ({ merchant_id, name }) => ({
      code: 0,
      data: { value: of(merchant_id)[name] },
    }),
    '/api/posPlat/merchant/updateconfig': ({ merchant_id, ...change }) => write(merchant_id, change),
    '/api/posPlat/merchant/store/queryconfig': ({ store_id }) => ({ code: 0, data: of(`store ${store_id}`) }),
    '/api/posPlat/merchant/store/updateconfig': ({ store_id, ...change }) => write(`store ${store_id}`, change),
    '/api/queryTerminalInvoiceConfig': ({ terminal_key }) => ({ code: 0, data: of(`store ${terminal_key}`) }),
    '/api/vovudOru/getMerchantConfigInfo': () => ({ code: 0, result: { channels_info: { otherConfig: 0 } } }),
  }
}
