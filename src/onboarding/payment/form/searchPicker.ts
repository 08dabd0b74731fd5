import { askWith } from '@/ui/popups'
import type { SchemaOption } from '../registration/schema'
import type { PickRecord } from '../registration/values'
import SearchPicker from './SearchPicker.vue'

/** Resolves with the chosen option, with an empty record for a reset, and with nothing when the user goes back. */
export const askPick = (title: string, options: SchemaOption[], current: PickRecord) =>
  askWith<PickRecord>(SearchPicker, { options, current }, { title, personal: true })
