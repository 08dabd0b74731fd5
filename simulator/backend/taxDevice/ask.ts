/*
 * Merges the groups of document handlers into one table and answers a request by its kind. The SMS
 * codes are made once per `asking`, so a code sent by one request can be taken by a later one.
 */
import type { Fields } from '../fields.ts'
import type { Shop } from '../shop.ts'
import { smsCodes } from '../smsCodes.ts'
import { applicationDocuments } from './applications.ts'
import { refuse, type Documents } from './documents.ts'
import { goodsDocuments } from './goods.ts'
import { invoiceDocuments } from './invoices.ts'
import { reportDocuments } from './reports.ts'
import { terminalDocuments } from './terminals.ts'

const DOCUMENTS: Documents = {
  ...goodsDocuments,
  ...terminalDocuments,
  ...reportDocuments,
  ...invoiceDocuments,
  ...applicationDocuments,
}

export type Ask = (kind: string, asked: Fields) => Fields

/** Routes a request to its device, whether it came as an XML document or as JSON. */
export function asking({ accounts, taxDevices }: Shop, tell: (note: string) => void): Ask {
  const world = { accounts, codes: smsCodes(tell) }
  return (kind, asked) => {
    const device = taxDevices.find(asked)
    // Kept as a function so that a refusal set for this kind comes first and the handler doesn't
    // run. An unknown kind yields undefined and is refused; an empty answer counts as success.
    const answer = () => (device ? DOCUMENTS[kind]?.(device, asked, world) : refuse('00F101:税控盘不存在'))
    return { returncode: '0', returnmsg: '成功', ...(taxDevices.refusals[kind] ?? answer() ?? refuse('不支持该业务')) }
  }
}
