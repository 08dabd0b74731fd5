import type { Fields } from '../fields.ts'
import type { Account } from '../shop.ts'
import type { smsCodes } from '../smsCodes.ts'
import type { TaxDevice } from './device.ts'

interface World {
  accounts: Account[]
  codes: ReturnType<typeof smsCodes>
}

/** By the kind of a document, what a device answers it. Without a return code of its own an answer is a success. */
export type Documents = Record<string, (device: TaxDevice, asked: Fields, world: World) => Fields>

export const refuse = (returnmsg: string, returncode = '1') => ({ returncode, returnmsg })
