import { createHash } from 'node:crypto'
import type { Account } from './shop.ts'

/** How the tax office's platform gets to see passwords. */
export const digest = (password: string) => createHash('md5').update(password, 'latin1').digest('hex').toUpperCase()

/** An account keeps its password as it was set, in the clear or as a digest, and is asked for it in either form. */
export const hasPassword = ({ password }: Account, typed = '') =>
  !!password && (typed === password || digest(typed) === password || typed === digest(password))
