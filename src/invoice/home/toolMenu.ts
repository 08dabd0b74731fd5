/*
 * Builds the management section of the invoice home. Its entries open a screen at once, after the
 * device check, or after the device check and the disk number check. toolMenu chooses and orders
 * them by the user's role and platform, and leaves entries that don't apply in the list with
 * visible set to false, so the caller has to filter.
 */
import { invoiceListView } from '@/guards/guardedScreens'
import { checkDiskNumber, checkInvoiceConfig } from '@/invoice/device/prompts'
import { isSimkeyUser } from '@/invoice/simkey/simkey'
import { isHX, isMerchant, isNBGXUser, isNingboUser, isPartnerPlatform, isTaxOfficeUser } from '@/session/user'
import { go, type ScreenName } from '@/ui/navigation'
import { menuEntry, type MenuEntry } from './menuEntry'

const opens = (state: ScreenName) => () => go(state)
const withDevice = (state: ScreenName) => () => checkInvoiceConfig() && go(state)
/**
 * The checks run from left to right and stop at the first that fails, so the disk number is only
 * looked at once the device configuration has passed.
 */
const withDisk = (state: ScreenName) => () => checkInvoiceConfig() && checkDiskNumber() && go(state)

/** Opens the query of red-letter sheets. No entry offers it. @public */
export const goHZXXBXZView = withDevice('HZXXBCX')

/**
 * These four entries are created once on import and shared by both roles' lists. A rule that
 * depends on the session belongs inside toolMenu, which is evaluated per call.
 */
const configuration = menuEntry('开票配置', 'setting-o', opens('invoiceConfig'))
const goods = menuEntry('我的商品', 'goods-collect-o', withDevice('invoiceSPBMConfig'))
const invoices = menuEntry('发票查询', 'search', () => invoiceListView())
const issuers = menuEntry('开票人信息', 'contact-o', opens('invoiceInfoConfig'))

/** The section "发票管理" of a merchant or an employee. */
export function toolMenu(): MenuEntry[] {
  // Tested before the SIM-key rule, so an employee gets these four entries even as a SIM-key user;
  // the empty section is for SIM-key merchants.
  if (!isMerchant()) return [configuration, issuers, invoices, goods]
  if (isSimkeyUser()) return []
  // For example, a Ningbo merchant for whom the other two flags are false sees '发票同步' instead of
  // '发票修复', and neither of the two '扫码台' entries.
  const [hx, ningbo, sharesDevice] = [isHX(), isNingboUser(), isNBGXUser()]
  return [
    configuration,
    goods,
    menuEntry('开票申请查询', 'records-o', opens('queryInvoiceList'), { visible: isTaxOfficeUser() }),
    menuEntry('开票限额配置', 'balance-o', opens('invoiceQuotaConfig')),
    menuEntry('企业销方信息设置', 'shop-o', withDevice('QYXXSZ')),
    menuEntry('发票申领', 'add-o', opens('onlineApply'), { visible: !hx && !sharesDevice }),
    menuEntry('发票修复', 'replay', withDevice('invoiceRepair'), { visible: !hx && !ningbo }),
    menuEntry('发票同步', 'exchange', withDevice('invoicePatch'), { visible: ningbo }),
    invoices,
    issuers,
    menuEntry('发票上传及验签结果查询', 'upgrade', withDevice('invoiceUploadAndCheck'), { visible: !sharesDevice }),
    menuEntry('发票查询统计', 'bar-chart-o', withDevice('invoiceQueryCount'), { visible: !hx && !sharesDevice }),
    menuEntry('发票抄报', 'completed-o', withDevice('invoiceCB'), { visible: !hx }),
    menuEntry('超额发票管理', 'warning-o', opens('quaryExcessInvoice')),
    menuEntry('空白发票作废', 'failure', withDevice('voidInvoiceInvalid'), { visible: !hx }),
    menuEntry('扫码台', 'scan', withDisk('saoMaTai'), { visible: !ningbo }),
    menuEntry('扫码台无线配置', 'cluster-o', withDisk('saoMaTaiWifi'), { visible: !ningbo }),
    menuEntry('税控服务费', 'gold-coin-o', opens('taxServiceFee'), { visible: isPartnerPlatform() }),
  ]
}
