import type { Code } from '@/session/user'

export interface ListedProduct {
  product_info?: { productName: string; imageURL: string; advertisingURL: string }
  specID: Code
  /** There when the merchant has bought it. */
  lastOrder?: unknown
}

/** An authorisation as the back end lists it: a granted one names its app in one field, a pending one in the other. */
export interface ListedAuth {
  id?: Code
  appId: string
  authStatus: Code
  open_plat_application?: { appName: string } | null
  application?: { appName: string } | null
  /** The end of its validity, one year after it was granted. */
  validation?: string | null
  create_at?: string
}

/** A home page entry as the back end sends it. */
export interface AppEntry {
  entryId: Code
  name: string
  icon: string
  /** What a tap opens; its first five characters tell how. */
  link: string
  visible: Code
  /** Can't be hidden. */
  isFixed: Code
  /** Left out in simplified mode, whatever its name says. */
  simpleSupport: Code
  pageTitle: string
  channelID: Code
}

/** A picture at the top of the home page; those of the back end can lead to a page. */
export interface Banner {
  image_url: string
  redirect_path?: string
  redirect_url?: string
}

export type ServiceStatuses = Partial<
  Record<'ticket' | 'third' | 'pay', { status: Code; statusDic?: string; statusStr?: string }>
>

/** What the back end knows of a merchant, stored for the whole login. */
export interface UserProperty {
  merchantid: Code
  name: string
  channelId: Code
  level_info: { level_1: Code; level_2: Code }
  level_1: Code
  province: Code
  city: Code
  categoryId: Code
  merchant_tallys_info: { tagId: Code }[]
  channels_info: { code: string; channelName: string }
}

/** An entry of a message list, with what its fetcher adds. */
export interface MessageCenterItem {
  /** What came with the message, for `readExtras`. */
  ext: string
  date?: string
  /** By this key the back end deletes the entry. */
  delKey?: string
  sendID?: string
  pushTitle?: string
  pushContent?: string

  // Payments
  walletType?: string
  srcAmt?: string
  // Payments and orders
  unionOrderId?: string

  // Invoices over the limit
  fpqqlsh?: string
  fpje?: string

  // Tax reports
  message_type?: string
  message_type_str?: string

  // Orders
  totalAmount?: string
  ordersourcestr?: string
  orderMsgTitle?: string

  // System messages
  content_type?: string
  pictureUrl?: string
  promoteContent?: string
  promoteTitle?: string
  promoteUrl?: string

  [field: string]: unknown
}
