import { shallowRef } from 'vue'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { EventReport } from '@/services/operations/EventReport'
import type { PickerOption } from '@/ui/forms/PickerField.vue'
import { latest } from '@/ui/waiting'

/** The provinces, and the cities of the chosen one. What can't be fetched is an empty list. */
export function areas() {
  const allProvincesRegister = shallowRef<PickerOption[]>([])
  const citiesRegister = shallowRef<PickerOption[]>([])
  const newest = latest()

  async function fetch(
    fields: { level: string; areaid?: PickerOption['value'] },
    name: 'provinceName' | 'cityName',
  ): Promise<PickerOption[]> {
    const answer = await ask(EventReport.getArea(fields))
    return answer.outcome === 'done'
      ? asList(answer.reply.list).map((area) => ({ value: area.id, text: area[name] }))
      : []
  }

  return {
    allProvincesRegister,
    citiesRegister,
    async initArea(): Promise<void> {
      newest()
      citiesRegister.value = []
      allProvincesRegister.value = await fetch({ level: '1' }, 'provinceName')
    },
    async switchArea(level: '2', areaid: PickerOption['value']): Promise<void> {
      const wanted = newest()
      citiesRegister.value = []
      const cities = await fetch({ level, areaid }, 'cityName')
      if (wanted()) citiesRegister.value = cities
    },
  }
}
