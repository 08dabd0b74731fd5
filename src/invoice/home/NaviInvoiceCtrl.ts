/*
 * Prepares what the invoice home shows: issue entries that are recomputed when the device record
 * changes, and tool rows that are built once per call. On entry it fetches the device only when
 * none is stored, then runs the reprint check with the name of the screen that was ahead.
 */
import { computed } from 'vue'
import { checkForReprintSimkeyInvoice } from '@/invoice/simkey/reprintSimkey'
import { hasStoredDevice } from '@/invoiceGateway/configuredDevice'
import { isHangxinPlat, isHuyouPlat, isMerchant, isXujiPlat, user } from '@/session/user'
import type { MenuRow } from '@/ui/MenuList.vue'
import { onEnter, screens } from '@/ui/navigation'
import { homeDevice } from './homeDevice'
import { hasIssueTitle, issueMenu, type InvoiceSource } from './issueMenu'
import type { MenuEntry } from './menuEntry'
import { toolMenu } from './toolMenu'

const shown = (entries: MenuEntry[]) => entries.filter(({ visible }) => visible)
const choose = ({ usable, run }: MenuEntry) => void (usable && run())

export function NaviInvoiceCtrl(sale: InvoiceSource) {
  const { config, loadConfig } = homeDevice()
  // Read before clearHistory() can run, so that the enter hook works with the value from setup
  // time.
  const cameBackFrom = screens.ahead?.name
  // Users handed over by another app only issue invoices.
  if (user().source === 'channelAuth') screens.clearHistory()
  onEnter(() => {
    if (!hasStoredDevice()) void loadConfig()
    checkForReprintSimkeyInvoice(cameBackFrom)
  })

  return {
    /** Employees on these invoice platforms get no entry at all. */
    hasMenu: isMerchant() || !(isHangxinPlat() || isXujiPlat() || isHuyouPlat()),
    showsIssueTitle: computed(() => hasIssueTitle(config.value)),
    issueEntries: computed(() => shown(issueMenu(config.value, sale))),
    tools: shown(toolMenu()).map((entry): MenuRow => ({
      text: entry.label,
      icon: entry.icon,
      // The row itself carries no usable flag, so the tap goes through choose, which drops it for
      // an unusable entry.
      open: () => choose(entry),
    })),
    choose,
  }
}
