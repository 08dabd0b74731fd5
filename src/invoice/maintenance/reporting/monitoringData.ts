import { askTwin, type TwinOptions } from '@/invoiceGateway/askTwin'
import { pickFields } from '@/invoiceGateway/documents/requestXmlFields'
import { CommonTools } from '@/services/CommonTools'
import { textOf } from '@/ui/text'
import { deviceNumber, type ReportingDevice } from './deviceNumber'

/** What a device knows of one invoice type's reporting. Dates begin with yyyyMMdd. */
export interface MonitoringData {
  fplxdm: string
  /** The device's machine number. */
  jqbh?: string
  /** The issuing deadline. */
  kpjzsj?: string
  /** The first and the last day of the period to report. */
  bsqsrq?: string
  bszzrq?: string
  /** The day of the latest report. */
  zxbsrq?: string
  /** The day of the month by which invoices must be uploaded. */
  scjzrq?: string
  /** The device's clock. */
  dqsz?: string
}

/** How the reporting documents name a device. */
export const deviceFields = (device: ReportingDevice) => ({
  sblx: CommonTools.changeSblx(device.sblx),
  jsbh: deviceNumber(device),
})

export const askMonitoringData = (
  device: ReportingDevice,
  fplxdm: string,
  options: Omit<TwinOptions, 'read' | 'done'>,
) =>
  askTwin(
    'JKSJCX',
    { ...deviceFields(device), fplxdm },
    {
      ...options,
      read: (reply): MonitoringData => ({
        ...pickFields('jqbh kpjzsj bsqsrq bszzrq zxbsrq scjzrq dqsz', reply),
        fplxdm: textOf(reply.fplxdm) || fplxdm,
      }),
    },
  )
