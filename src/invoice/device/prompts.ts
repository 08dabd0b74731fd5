import { hasDeviceNumber } from '@/invoiceGateway/configuredDevice'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isApply, storedDevice } from '@/invoiceGateway/storedDevice'
import { CommonTools } from '@/services/CommonTools'
import { thisSession } from '@/session/session'
import { is } from '@/session/user'
import { go } from '@/ui/navigation'
import { askConfirm, chooseAction, NOTICE } from '@/ui/popups'
import { CLOUD_PRINTER } from './issuableTypes'

const WORDING = { title: NOTICE, personal: true }

export const showNoDeviceAlert = () => CommonTools.showPopup('请先去开票配置页面选择开票设备')

/** Whether a device is stored. Says so when there is none. */
export function checkInvoiceConfig(): boolean {
  if (!hasDeviceNumber()) showNoDeviceAlert()
  return hasDeviceNumber()
}

/** Whether the stored device has a disk number; an empty one counts. Says so when it has none. */
export function checkDiskNumber(): boolean {
  const { sksbbh } = storedDevice()
  const isThere = sksbbh !== undefined && sksbbh !== null
  if (!isThere) CommonTools.showPopup('税控盘盘号为空，请去开票配置页面重新保存一下，开票设备')
  return isThere
}

async function offerConfiguration(text: string, ok?: string): Promise<void> {
  if (await askConfirm(text, { ...WORDING, ok })) await go('invoiceConfig')
}

/** Whether a device is stored. Offers to open its configuration when there is none. */
export function checkInvoiceDeviceConfig(): boolean {
  if (!hasDeviceNumber()) void offerConfiguration('请先去开票配置页面，配置开票设备,并保存')
  return hasDeviceNumber()
}

/** For an entry screen that was opened without a device. True when the user wants to leave it. */
export const askToLeaveWithoutDevice = () => askConfirm('请先去开票配置页面选择开票设备,并保存', WORDING)

export interface InvoiceChoice {
  label: string
  fplxdm: string
  isCodeInvoice?: true
}

export const ELECTRONIC: InvoiceChoice = { label: '电子发票', fplxdm: INVOICE_TYPE.electronic }
const SELF_SERVICE: InvoiceChoice = { label: '自助开票', fplxdm: INVOICE_TYPE.electronic, isCodeInvoice: true }
const ROLL: InvoiceChoice = { label: '卷式发票', fplxdm: INVOICE_TYPE.roll }
const PAPER_ORDINARY: InvoiceChoice = { label: '平推普票', fplxdm: INVOICE_TYPE.ordinary }
const PAPER_SPECIAL: InvoiceChoice = { label: '平推专票', fplxdm: INVOICE_TYPE.special }
const ELECTRONIC_SPECIAL: InvoiceChoice = { label: '电子专票', fplxdm: INVOICE_TYPE.electronicSpecial }

export const PRE_APPLICATION = '（预申请开票）'

const onDevice = (choices: InvoiceChoice[]) => choices.filter(({ fplxdm }) => storedDevice().fplxes?.includes(fplxdm))

/** How the stored device can invoice a payment or an order. */
export function saleChoices({ selfService = true } = {}): InvoiceChoice[] {
  const suffix = isApply() ? PRE_APPLICATION : ''
  const printed = is(storedDevice().devicetype, CLOUD_PRINTER)
    ? [ROLL]
    : [PAPER_ORDINARY, PAPER_SPECIAL].map((choice) => ({ ...choice, label: choice.label + suffix }))
  return onDevice([ELECTRONIC, ...(selfService ? [SELF_SERVICE] : []), ...printed])
}

/** Resolves with the chosen record, or with nothing when the user cancels or has been signed out. */
export async function chooseInvoiceWay<Choice extends { label: string }>(
  choices: Choice[],
): Promise<Choice | undefined> {
  const same = thisSession()
  const chosen = await chooseAction(
    choices.map(({ label }) => label),
    '选择开票方式',
  )
  return chosen !== undefined && same() ? choices[chosen] : undefined
}

/** Asks for the type of a buyer's application that names none. */
export async function chooseApplicationType(): Promise<string | undefined> {
  if (!storedDevice().fplxes?.length) return void offerConfiguration('您还未配置开票设备，请先配置开票设备', '立即配置')
  const choices = onDevice([ELECTRONIC, PAPER_SPECIAL, PAPER_ORDINARY, ROLL, ELECTRONIC_SPECIAL])
  return (await chooseInvoiceWay(choices))?.fplxdm
}
