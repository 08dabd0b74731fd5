/*
 * Lists the red-letter sheets that the device reports for a range of days, and opens the invoice
 * details for a chosen one. `searchConfig` is shared: the date picker writes it, and each load
 * reads it anew to check the range and build the request. `listedSheet` turns every group of the
 * reply into display rows plus the few raw fields that the tap on a row needs.
 */
import { reactive } from 'vue'
import { checkInvoiceConfig } from '@/invoice/device/prompts'
import { sum } from '@/invoice/form/lineMath'
import { shortBuyer } from '@/invoice/stored/shownRecord'
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import type { AskResult } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { CommonTools } from '@/services/CommonTools'
import { parseFloat, toDecimal2 } from '@/ui/amounts'
import { CALENDAR, formatDate } from '@/ui/dates'
import { askDate } from '@/ui/dates/askDate'
import type { Fact } from '@/ui/Facts.vue'
import { wholeList } from '@/ui/lists/pagedList'
import { go, onEnter } from '@/ui/navigation'
import { NOTICE, showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'

function listedSheet(group: XmlElement) {
  const text = (field: string) => textOf(group[field]).trim()
  const [yfpdm, yfphm, xxbbh, xxbztms] = [text('yfpdm'), text('yfphm'), text('xxbbh'), text('xxbztms')]
  const ghdwmc = text('ghdwmc')
  // The list shows the amount with tax, which is added up here from net and tax: -100.00 and
  // -13.00 give -113.00.
  const total = toDecimal2(sum(parseFloat(text('hjje')), parseFloat(text('hjse'))))
  const facts = [
    { label: '购方名称', value: ghdwmc && shortBuyer({ ghdwmc }) },
    { label: '发票代码', value: yfpdm },
    { label: '发票号码', value: yfphm },
    { label: '申请单号', value: text('sqdbh') },
    { label: '信息表编号', value: xxbbh },
    { label: '销方名称', value: text('xhdwmc') },
    { label: '填开日期', value: text('tkrq') },
    { label: '价税合计', value: total, strong: true },
    { label: '信息表状态', value: xxbztms },
  ].map((fact): Fact => ({ ...fact, missing: '' }))
  return { yfpdm, yfphm, xxbbh, xxbztms, facts }
}

type ListedSheet = ReturnType<typeof listedSheet>

/**
 * Without an `xxbbh` there is no number to look the details up with, so the sheet's status text is
 * shown instead.
 */
function goInvoiceDetailView({ yfpdm, yfphm, xxbbh, xxbztms }: ListedSheet): void {
  if (xxbbh) void go('invoiceDetailsView', { fpqqlsh: '', fphm: yfphm, fpdm: yfpdm, xxdbh: xxbbh })
  else CommonTools.showPopup(xxbztms)
}

function today() {
  const day = formatDate(new Date())
  return { startTimeStr: day, endTimeStr: day }
}

export function HZXXBCXCtrl() {
  const searchConfig = reactive(today())

  function isRangeValid(): boolean {
    // The ends are compared as text, so this holds only while `formatDate` writes year, month and
    // day in that order and at a fixed width. Equal ends pass, which makes a single day a valid
    // range.
    const isValid = searchConfig.startTimeStr <= searchConfig.endTimeStr
    if (!isValid) void showAlert('终止时间不能小于起始时间', { ok: '返回' })
    return isValid
  }

  const sheets = wholeList(async (wanted): Promise<AskResult<ListedSheet[]>> => {
    // Both checks run before the device is asked, and the first failure skips the second, so a
    // missing configuration doesn't also bring up the range alert.
    if (!checkInvoiceConfig() || !isRangeValid()) return { outcome: 'dropped' }
    const range = { tkrq_q: searchConfig.startTimeStr, tkrq_z: searchConfig.endTimeStr }
    return askDevice(requestXml.HZXXBXZXML({ jsbh: storedDevice().device, ...range }), {
      orgid: '',
      wanted,
      loading: '数据请求中...',
      alert: NOTICE,
      read: ({ hzxxbxl }) => asList(hzxxbxl?.group).map(listedSheet),
    })
  })

  onEnter(() => {
    // The range must be reset before the load, which reads it for its request. Each entry
    // therefore starts with today's sheets.
    Object.assign(searchConfig, today())
    void sheets.load()
  })

  // Changes one end of the range and doesn't load. A range that is the wrong way round is noticed
  // at the next load, and a cancelled picker leaves the old day.
  async function openDatePicker1(end: keyof typeof searchConfig): Promise<void> {
    const day = await askDate(undefined, CALENDAR)
    if (day) searchConfig[end] = formatDate(day)
  }

  // The overlay shows the wait, so a pull doesn't wait for the answer.
  const onClickHZXXBCX = () => void sheets.refresh()

  return { searchConfig, sheets, openDatePicker1, onClickHZXXBCX, goInvoiceDetailView }
}
