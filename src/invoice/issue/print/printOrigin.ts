/** The screen from which something is printed or shown. Requests, texts and log entries differ a little by it. */
export type PrintOrigin = 'confirmation' | 'detail' | 'approval'

export const SCENES: Record<PrintOrigin, string> = {
  confirmation: 'invoicingNewCtrl',
  detail: 'invoiceDetailsViewCtrl',
  approval: 'uploadAndCheckDetailCtrl',
}

/** A log entry of a failed print. */
export const printLog = (from: PrintOrigin, title: string) => ({ title, scene: SCENES[from], level: 5 as const })
