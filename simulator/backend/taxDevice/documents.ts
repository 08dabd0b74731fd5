import type { Fields } from '../fields.ts'
import type { Account } from '../shop.ts'
import type { smsCodes } from '../smsCodes.ts'
import type { TaxDevice } from './device.ts'

interface World {
  accounts: Account[]
  codes: ReturnType<typeof smsCodes>
}

/** The device's handlers by document kind. A response without a return code is a success. */
export type Documents = Record<string, (device: TaxDevice, asked: Fields, world: World) => Fields>

export const refuse = (returnmsg: string, returncode = '1') => ({ returncode, returnmsg })
