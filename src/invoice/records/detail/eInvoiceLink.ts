import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { XmlElement } from '@/invoiceGateway/documents/xml'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { SERVER_ENV } from '@/platform/configuration'
import { copyOrderNumer } from '@/platform/copyOrderNumer'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { isNingboUser } from '@/session/user'
import { NOTICE } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { detailLog } from './scene'

const FAILED = '获取电票链接失败'

interface LinkQuery {
  document: string
  /** Empty when the answer has none. */
  linkIn: (body: XmlElement) => string
}

/** A device number with a capital "A" is that of a smart device, which knows its invoices by serial number. */
function ningboQuery({ nsrsbh, fplxdm, fpdm, fphm, fpqqlsh, jsbh }: InvoiceRecord): LinkQuery {
  const invoice = jsbh?.includes('A')
    ? { fpdm: '', fphm: '', serialNo: fpqqlsh, terminalType: 0 }
    : { fpdm, fphm, serialNo: '', terminalType: '' }
  return {
    document: requestXml.GETFPCXxml({ nsrsbh, fplxdm, ...invoice }),
    linkIn({ returndata }) {
      const path = textOf(returndata?.pdf_url)
      return path && `${SERVER_ENV.get('NINGBOINVOICEDOWNLOADHOST')}/${path}`
    },
  }
}

const usualQuery = ({ jsbh, fplxdm, fpqqlsh }: InvoiceRecord): LinkQuery => ({
  document: requestXml.FPCXxml({ jsbh: jsbh || storedDevice().device, fplxdm, cxtj: fpqqlsh }),
  linkIn: ({ returndata }) => textOf(returndata?.kpxx?.url),
})

/** Copies the link of an electronic invoice's file, asking the device for it when the record has none. */
export const getEleInvoiceUrl = once(async (record: InvoiceRecord) => {
  const { url, fplxdm, fpqqlsh } = record
  if (url) return copyOrderNumer(url)
  const { document, linkIn } = isNingboUser() ? ningboQuery(record) : usualQuery(record)
  const answer = await askDevice(document, {
    loading: '发票信息查询中...',
    done: (body) => body.returncode === '0' && !!linkIn(body),
    read: linkIn,
    alert: NOTICE,
    words: { refused: FAILED },
    log: (failure) =>
      detailLog(FAILED, { fplxdm, fpqqlsh }, failure.outcome === 'refused' ? JSON.stringify(failure.reply) : undefined),
  })
  if (answer.outcome === 'done') await copyOrderNumer(answer.reply)
})
