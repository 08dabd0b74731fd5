import { SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'
import { encode } from './formEncoding'

/** The stored organisation's id. Merchants without one have none stored, or an empty record. */
export function storedOrgid(): string {
  const { orgid } = LocalStore.getObject('orginfo')
  return typeof orgid === 'object' ? '' : String(orgid ?? '')
}

/** The token and organisation query that follows the path of every merchant and invoice address. */
export const tokenAndOrgid = () => `?token=${SERVER_ENV.get('TOKEN')}&orgid=${encode(storedOrgid())}`
