import { go, reload, screens } from '@/ui/navigation'

/** Opens a tab as the only screen, and drops all others: they hold what the account before this one saw. */
export async function startOver(name: 'tab.dash' | 'tab.management'): Promise<void> {
  screens.dropKept()
  if (screens.current?.name === name) {
    screens.clearHistory()
    await reload()
  } else {
    await go(name, {}, { first: true })
  }
  screens.dropKept()
}
