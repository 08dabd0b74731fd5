// What is called already and isn't built yet. Whoever builds one moves it to its home and deletes it here.

import type { Code } from '@/account/user'

/** Offers a newer version of the app. */
export const checkVersion = () => {}

/** The one table of the phone's own database. */
export const SqliteDB = {
  initDatabase: async (_file: string, _table: string, _columns: string): Promise<void> => {},
  getKeyValue: async (_key: string): Promise<string | undefined> => undefined,
}

/** Asks for the support numbers of the merchant's channel. */
export const getChannelBdTel = () => {}

/** Signs an employee out whose store, account or rights have changed; the watch asks every minute. */
export const getStaffInfoStatus = () => {}
export const checkStaffInfo = () => {}

/** Fetches the home page's entries. */
export const getAppEntryList = (_merchantId: Code | undefined) => {}

/** Whether the merchant's device may issue at the reduced rate. */
export const getMerchantQyxz = () => {}

/** The report dictionaries, and the merchant's invoicing limits. */
export const initConstans = () => {}
export const getLimitSearch = () => {}

/** Turns push on for the signed-in user and off for everybody else. */
export const jpushResume = (_merchantId: Code | undefined) => {}
export const jpushStop = () => {}

/** Sends events and failures to the cloud log. */
export const AliLogSrv = { init: (_store: string | undefined) => {} }

/** Reports the tax period when it is due. */
export const autoQueryCBResult = { queryCB: () => {} }

/** Checks the tax device and the right to issue. */
export const autoCheckFunction = { checkFunction: () => {} }

/** Signs out a user whom another app handed over. */
export const checkChannelUserAndLogout = () => {}

/** Signs in the merchant whom another app hands over. */
export const loginFromChannelAuth = (_merchantId: Code) => {}
