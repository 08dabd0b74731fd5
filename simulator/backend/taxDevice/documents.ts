import type { Fields } from '../fields.ts'
import type { Account } from '../shop.ts'
import type { TaxDevice } from './device.ts'

export interface World {
  accounts: Account[]
  tell: (note: string) => void
}

/** By the kind of a document, what a device answers it. Without a return code of its own an answer is a success. */
export type Documents = Record<string, (device: TaxDevice, asked: Fields, world: World) => Fields>

export const refuse = (returnmsg: string, returncode = '1') => ({ returncode, returnmsg })
