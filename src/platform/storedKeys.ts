/** Every key of `LocalStore`, and what a logout does with it. `ownRecord` is kept, and only its merchant sees it. */
const STORED_KEYS = {
  // The account
  USER_MODEL_BD: 'removed',
  MERCHANT_INVOICE_STATUS: 'removed',
  MERCHANT_INVOICE_STATUS_STR: 'removed',
  MERCHANT_ORDER_STATUS: 'removed',
  MERCHANT_ORDER_STATUS_STR: 'removed',
  MERCHANT_TRANS_STATUS: 'removed',
  MERCHANT_TRANS_STATUS_STR: 'removed',
  invoice_device_config: 'removed',
  orginfo: 'removed',
  unionMerchantId_g: 'removed',
  alias: 'removed',
  tags: 'removed',
  merchant_config: 'removed',
  merchantDetail: 'removed',
  hasSqsl: 'removed',
  sqslData: 'removed',
  jurStr: 'removed',
  NB_USER_TYPE: 'removed',
  localCheckInfo: 'removed',
  LOGIN_USER: 'removed',
  invoiceQuota: 'removed',
  smtWifiConfig: 'removed',
  crispelStore: 'removed',
  userProperty: 'removed',
  // Unless the next merchant's own settings arrive, these would silence their messages.
  paymentMsg: 'removed',
  thirdOrderMsg: 'removed',

  // The build, written at every start
  PLAT: 'kept',
  DEBUG: 'kept',
  DEBUG_LOG: 'kept',
  VERSION: 'kept',
  PATCH_VERSION: 'kept',
  VERSIONCODE: 'kept',
  appName: 'kept',
  appNameChinese: 'kept',
  MSG_TIME: 'kept',
  HOST: 'kept',
  HOST2: 'kept',
  HOST3: 'kept',
  HOST4: 'kept',
  DEROZUZUR: 'kept',
  PRO: 'kept',
  PUSH: 'kept',
  OPENPLAT: 'kept',

  // The phone
  uuid: 'kept',
  deviceInfo: 'kept',
  SYSTEM_VERSION: 'kept',
  bluetoothPrintDevice: 'kept',
  versionAlertInfo: 'kept',
  paymentVoiceAlertsFlag: 'kept',
  lastValidMessageTimestamp: 'kept',

  // Signing in
  Account: 'kept',
  SALESMAN_MODEL_BD: 'kept',
  platform: 'kept',
  ForgetPsd_Token: 'kept',
  UnlockUser_Token: 'kept',
  VerifyCodeLogin_Token: 'kept',

  // Invoices
  fpqqlshArray: 'kept',
  sendCount: 'kept',
  appStartTime: 'kept',
  CBRecord: 'kept',
  CBRecordOwner: 'kept',

  // Of one merchant
  posinfo_g: 'ownRecord',
  MERCHANT_QYXZ: 'ownRecord',
  collectedOrders: 'ownRecord',
  expressDefaultStore: 'ownRecord',
  localReversals: 'ownRecord',
  unsentApplyStateSync: 'ownRecord',
  unsettledRequests: 'ownRecord',
} as const satisfies Record<string, 'removed' | 'kept' | 'ownRecord'>

type Table = typeof STORED_KEYS

export type OwnRecordKey = { [Key in keyof Table]: Table[Key] extends 'ownRecord' ? Key : never }[keyof Table]

/** The keys of the table, and those that are made with a merchant's id, which are all kept. */
export type StoredKey =
  | keyof Table
  | `${OwnRecordKey}_merchantId`
  | `${OwnRecordKey}@${string}`
  | `Invoice_Info_Con${string}`

/** What a logout removes. */
export const ACCOUNT_KEYS = (Object.keys(STORED_KEYS) as (keyof Table)[]).filter(
  (key) => STORED_KEYS[key] === 'removed',
)
