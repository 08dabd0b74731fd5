/*
 * Sends the requests of the reporting screen and settles what is logged for them. `askCardData`
 * leaves failures for its caller to show, whereas `sendStep` takes document, name and error text
 * from `STEPS`, shows its own alerts and hands back only a boolean.
 */
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import { isFailure, showFailure, type Failure } from '@/services/ask'
import { NOTICE, showNotice } from '@/ui/popups'
import { deviceNumber, type ReportingDevice } from './deviceNumber'
import { askMonitoringData, deviceFields, type MonitoringData } from './monitoringData'

const logEntry = (title: string, device: ReportingDevice, more = {}) => ({
  title,
  scene: 'invoiceCBCtrl',
  level: 5 as const,
  refer: { jsbh: deviceNumber(device), ...more },
})

/** Asks for one card's data, and logs a failure. */
export const askCardData = (
  device: ReportingDevice,
  fplxdm: string,
  form: 'json' | 'document',
  wanted: () => boolean,
) =>
  askMonitoringData(device, fplxdm, {
    form,
    wanted,
    loading: '数据请求中...',
    words: form === 'json' ? { from: ['errormsg', 'errmsg'] } : {},
    log: {
      ...logEntry('发票抄报监控数据查询失败', device, { fplxdm }),
      only: form === 'json' ? 'refused' : undefined,
    },
  })

const STEPS = {
  report: {
    document: requestXml.SJCBxml,
    name: '抄报',
    textOf: ({ text }: Failure) => text,
  },
  writeBack: {
    document: requestXml.JKHCxml,
    name: '反写',
    // An empty or missing `errmsg` falls back to `text`.
    textOf: (failure: Failure) => (failure.outcome === 'lost' && failure.errmsg) || failure.text,
  },
}

/** Reports a period or writes the result back. True after a success, once the user has closed its alert. */
export async function sendStep(
  step: keyof typeof STEPS,
  device: ReportingDevice,
  data?: MonitoringData,
): Promise<boolean> {
  const { document, name, textOf } = STEPS[step]
  // A type without a card has no data, so the step ends before any request.
  if (!data) {
    void showNotice(`${name}数据为空`)
    return false
  }
  // The device fields come after the data and win where names coincide. The deadline also goes out
  // under the name `kpjzrq`.
  const answer = await askDevice(document({ ...data, ...deviceFields(device), kpjzrq: data.kpjzsj }), {
    loading: `数据${name}中...`,
    log: (failure) => ({ ...logEntry(`发票数据${name}失败`, device), description: textOf(failure) }),
  })
  // Alert and log use the same text. An outcome that is neither a failure nor done returns false
  // without an alert.
  if (isFailure(answer)) void showFailure({ ...answer, text: textOf(answer) }, NOTICE)
  if (answer.outcome !== 'done') return false
  await showNotice(answer.reply.returnmsg || `${name}成功`, { personal: true })
  return true
}
