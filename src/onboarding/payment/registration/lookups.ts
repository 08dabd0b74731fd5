import { ask } from '@/services/ask'
import type { PendingRequest, ServerReply } from '@/services/backend/reply'
import type { LookupReply } from '@/services/operations/payRegister'
import type { LoadState } from '@/ui/loadState'
import { isCurrentRegistration, type Registration } from './registration'
import { optionsOf, type SchemaOption } from './schema'

/** The lookups of step 1. Those named after a field translate an area code for it, and have no options. */
export const BASE_LISTS = [
  'allProvinces',
  'cities',
  'areas',
  'cities_jinying',
  'areas_jinying',
  'cities_setup',
  'areas_setup',
  'issuerProvinceCode_sheng',
  'issuerCityCode_sheng',
  'issuerAreaCode_sheng',
  'setupProvinceCode_sheng',
  'setupCityCode_sheng',
] as const

/** The lookups of step 2 that depend on a choice. */
export const BANK_LISTS = [
  'bankCities',
  'bankAreas',
  'branchBanks',
  'bankCities_public',
  'branchBanks_public',
  'secondItem',
  'thirdItem',
  'secondItem_zfb',
  'thirdItem_zfb',
] as const

export type ListName = (typeof BASE_LISTS)[number] | (typeof BANK_LISTS)[number] | 'bankProvinces'

/** One level of a cascade. */
export interface LookupLevel {
  state: LoadState
  options: SchemaOption[]
  /** Sends the same lookup again. */
  retry: () => Promise<void>
}

/**
 * Loads one list, and drops the response if the list was requested again or emptied meanwhile. A refusal gives an empty
 * list. After a lost request `onAnswer` waits for a retry.
 */
export async function loadLevel(
  registration: Registration,
  name: ListName,
  send: () => PendingRequest<ServerReply<LookupReply>>,
  onAnswer?: (options: SchemaOption[], reply: Partial<LookupReply>) => void,
): Promise<void> {
  const { lists } = registration
  const retry = () => loadLevel(registration, name, send, onAnswer)
  const level: LookupLevel = { state: 'loading', options: [], retry }
  lists[name] = level
  const answer = await ask(send(), { wanted: () => isCurrentRegistration(registration) && lists[name] === level })
  if (answer.outcome === 'dropped') return
  if (answer.outcome === 'lost') return void (lists[name] = { ...level, state: 'failed' })
  const reply = answer.outcome === 'done' ? answer.reply : {}
  const options = optionsOf(reply.data)
  lists[name] = { state: 'done', options, retry }
  onAnswer?.(options, reply)
}

export function emptyLists({ lists }: Registration, names: readonly string[]): void {
  for (const name of names) delete lists[name as ListName]
}

export const failedLevels = ({ lists }: Registration, names: readonly ListName[]) =>
  names.map((name) => lists[name]).filter((level): level is LookupLevel => level?.state === 'failed')
