/*
 * Builds the table from request address to answer. The tables of twins, operations and lists are
 * spread in last, so for an equal address the later entry wins.
 */
import type { Subject } from '../subject.ts'
import { asking } from './ask.ts'
import { lists } from './lists.ts'
import { operations } from './operations.ts'
import { passby } from './passby.ts'
import { twins } from './twins.ts'

/** The merchants' tax devices and the invoice back end. */
export const taxDevice: Subject = (shop, tell) => {
  // XML and JSON requests share this one ask.
  const ask = asking(shop, tell)
  return {
    '/api/invoice/passby': passby(ask),
    '/api/invoice/passby/account': passby(ask),
    '/api/invoice/xiulian/spbm': passby(ask),
    '/api/invoice/data/apply': ({ slxh }) => (slxh ? { code: 0 } : { code: 1, des: '缺少申领序号' }),
    ...twins(ask),
    ...operations(shop),
    ...lists(shop),
  }
}
