import { ownRecord } from '@/session/ownRecord'

/** The store from which same-city deliveries are sent. A record that an older version stored names no owner. */
export const expressDefaultStore = ownRecord<{ storeId: string; storeName: string }>('expressDefaultStore', () => true)
