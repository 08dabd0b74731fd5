import { askWith } from '../popups'
import FilterSheet from './FilterSheet.vue'

export interface FilterChoice {
  value: string
  text: string
  /** The name of a Vant icon, or the address of a picture. */
  icon?: string
  iconColor?: string
}

export interface FilterGroup<Name extends string = string> {
  name: Name
  title: string
  choices: FilterChoice[]
}

/** The groups, with an icon at each choice of the named one. */
export const withIcons = <Name extends string>(
  groups: FilterGroup<Name>[] | undefined,
  name: NoInfer<Name>,
  iconOf: (value: string) => Pick<FilterChoice, 'icon' | 'iconColor'>,
) =>
  groups?.map((group) =>
    group.name === name
      ? { ...group, choices: group.choices.map((choice) => ({ ...choice, ...iconOf(choice.value) })) }
      : group,
  )

/** The chosen value of each group, if there is one. */
export type Filter<Name extends string = string> = Partial<Record<Name, string>>

/** Resolves with nothing when the choices can't be fetched. */
export type FetchGroups<Name extends string = string> = () => Promise<FilterGroup<Name>[] | undefined>

export interface FilterOptions {
  /** With it "重置" closes the sheet as if the user had given up, and calls this. */
  reset?: () => void
  /** A tap on the chosen value doesn't clear it. */
  keepsChoice?: boolean
}

/** Opens the filter sheet on the last choice. Resolves with the new one, or with nothing when the user gives up. */
export const askFilter = <Name extends string>(
  fetchGroups: FetchGroups<Name>,
  last: Filter<Name> = {},
  options: FilterOptions = {},
) => askWith<Filter<Name>>(FilterSheet, { fetchGroups, last, ...options }, { personal: true })
