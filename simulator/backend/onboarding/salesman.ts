/*
 * Answers a salesman's search by name over forty generated merchants, whose four kinds of shop
 * take turns.
 */
import type { Subject } from '../subject.ts'

const KINDS = ['便利店', '面馆', '水果店', '茶馆']
const MERCHANTS = Array.from({ length: 40 }, (_, at) => ({
  merchantid: 1100001 + at,
  name: `${KINDS[at % KINDS.length]} ${at + 1} 号`,
}))

/** The salesman 501 looks after forty merchants. */
export const salesman: Subject = () => ({
  '/api/merchant/operator/merchant'({ operatorId, pageSize, name = '' }) {
    const found = operatorId === '501' ? MERCHANTS.filter((merchant) => merchant.name.includes(name)) : []
    // The total counts all matches, even those that pageSize cuts off.
    return { code: 0, total: found.length, rows: found.slice(0, Number(pageSize)) }
  },
})
