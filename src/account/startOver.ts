import { go, reload, screens, top } from '@/ui/navigation'

/** Opens a tab as the only screen, and drops all others: they hold what the account before this one saw. */
export async function startOver(name: 'tab.dash' | 'tab.management'): Promise<void> {
  screens.dropKept()
  const before = top.value
  // Also when the tab is open already: this cancels another screen that is still loading.
  await go(name, {}, { first: true })
  if (top.value === before) await reload()
  screens.dropKept()
}
