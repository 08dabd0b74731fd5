import { readXml, writeXml } from '@/invoiceGateway/documents/xml'
import { asking } from '../../simulator/backend/taxDevice/ask.ts'
import { passby } from '../../simulator/backend/taxDevice/passby.ts'
import { PASSBY } from '../invoice/maintenance/helpers'
import { backend, logged, lost } from '../world'

export const APPLICANT = '13800000121'
export const BUYER = '13800000122'
export const PARTNER = '13800000003'

export const BOX = '661811300121'
export const SERVER = '91330200MA2DE00121~~661811300121'

export const RETRY = '加载失败，点击重试'

export const deviceOf = (merchantId: number) => backend.shop.taxDevices.find({ merchantId })!

/** Changes the response to some documents. `handle` lets the device do its work; nothing returned means just that. */
export function interfere(change: (kind: string, input: Record<string, string>, handle: () => unknown) => unknown) {
  const device = passby(asking(backend.shop, () => {}))
  backend.answer(PASSBY, (fields: { xml: string }, request: Request) => {
    const { _id, body } = readXml(fields.xml).business
    const handle = () => device(fields, request)
    return change(_id, body.input, handle) ?? handle()
  })
}

/** The device gets the documents of one kind, and its answer doesn't come back. */
export const loseAnswerTo = (lostKind: string) =>
  interfere((kind, _input, handle) => (kind === lostKind ? (handle(), lost()) : undefined))

/** The device gets the documents of one kind, but has no result yet when the back end asks for it. */
export const noResultYetOf = (kindMeant: string) =>
  interfere((kind, _input, handle) => {
    if (kind !== kindMeant) return undefined
    handle()
    const returnmsg = '获取操作结果失败，请调用相应接口查询当前操作结果或稍后查询'
    return { code: 0, xml: writeXml({ business: { body: { returncode: '1', returnmsg } } }) }
  })

export const kindsSent = () => backend.sentTo(PASSBY).map(({ fields }) => readXml(fields.xml).business._id)

export function lastLog() {
  const { level, title, description, refer } = logged().at(-1)!
  return { level, title, description, refer: JSON.parse(refer!) }
}
