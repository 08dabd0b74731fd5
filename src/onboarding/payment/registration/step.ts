import { computed, shallowRef } from 'vue'
import type { LoadState } from '@/ui/loadState'
import { back, go, onEnter, screens } from '@/ui/navigation'
import { initialBankRegister, initialPicRegister, initialRegister, loadSchema } from './loaders'
import { isCurrentRegistration, isMissing, type Registration, type RegistrationStep } from './registration'

const LOADERS = { base: initialRegister, bank: initialBankRegister, pictures: initialPicRegister }

/** For a screen that was opened without a registration: the list takes its place. */
export async function leadToList(): Promise<void> {
  if (screens.behind?.name === 'gateWayList') return back()
  const step = screens.current
  await go('gateWayList')
  screens.passOver((visit) => visit === step)
}

/** For a step's controller: loads what is missing of its schema and its saved values, at the entry and as a retry. */
export function useStep(registration: Registration, step: RegistrationStep) {
  const { schemas, loads } = registration
  const schemaState = shallowRef<LoadState>(schemas[step] ? 'done' : 'idle')

  async function load(): Promise<void> {
    if (!isCurrentRegistration(registration)) return
    if (isMissing(loads[step])) void LOADERS[step](registration)
    if (!isMissing(schemaState.value)) return
    schemaState.value = 'loading'
    schemaState.value = (await loadSchema(registration, step)) ? 'done' : 'failed'
  }
  onEnter(() => (isCurrentRegistration(registration) ? load() : leadToList()))

  const state = computed(() => {
    const both = [schemaState.value, loads[step]]
    return both.includes('failed') ? 'failed' : both.every((state) => state === 'done') ? 'done' : 'loading'
  })
  return { state, load }
}
