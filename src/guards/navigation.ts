// Openings that first make sure of a login and, where it takes one, of the employee's right.

export type Period = 0 | 1 | 2

export const transListView = (_queryType?: Period) => {}
export const invoiceListView = (_queryType?: Period) => {}
export const orderListView = (_queryType?: Period) => {}
export const functionCheckView = (_queryType?: Period) => {}
export const NaviInvoice = () => {}
export const showCashierModalModal = () => {}
export const goMerchantSettingMng = () => {}
export const goExpressConfig = () => {}
export const goExpressManage = () => {}
export const legalValueAdd = () => {}
export const messageCenter = (_tabNo?: number) => {}
export const goInvoiceCB = () => {}
export const goInvoiceSelfService = () => {}
export const invoiceApprove = () => {}
export const goCloudspeakersConfig = () => {}
