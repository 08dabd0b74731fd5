/** An entry of the invoice home. */
export interface MenuEntry {
  label: string
  icon: string
  visible: boolean
  /** A tap on an entry that isn't usable does nothing. */
  usable: boolean
  greyed?: boolean
  run: () => unknown
}

export const menuEntry = (
  label: string,
  icon: string,
  run: () => unknown,
  rules: Partial<Pick<MenuEntry, 'visible' | 'usable' | 'greyed'>> = {},
): MenuEntry => ({ label, icon, run, visible: true, usable: true, ...rules })
