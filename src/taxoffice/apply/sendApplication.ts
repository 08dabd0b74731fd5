import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { ApplyStatusRecord } from '@/invoiceGateway/documents/stockReplies'
import { hasNoResultYet } from '@/invoiceGateway/returnCode'
import { SERVER_ENV } from '@/platform/configuration'
import { always, ask, showFailure } from '@/services/ask'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { newUnsettled, unsettledRequests } from '@/session/unsettled'
import { getMerchantId, isOtherMerchant, type Code } from '@/session/user'
import { compactDate, formatDateTime } from '@/ui/dates'
import { NOTICE, showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { askApplications, PROCESSING } from '../applicationStatus'
import { errorLog } from '../shared'

export type NamedAgent = Record<'jbrxm' | 'zjlx' | 'zjhm', string>

/** What the form has been filled with. `formId` tells it from other forms, `agent` is a place in `agents`. */
export interface Draft extends Record<'formId' | 'jsbh' | 'fplxdm' | 'fpzldm' | 'slsl' | 'slsm', string> {
  agents: NamedAgent[]
  agent: number
}

type Application = ReturnType<typeof applicationOf>
type Accepted = Application & { slxh: string }

/** `isOther`: not the application that was to be sent now, but an earlier one. */
interface Found {
  accepted: Accepted
  isOther: boolean
}

const scene = 'onlineApplySubmitCtrl'
const NO_DELIVERY = { sjrxm: '', sjrdz: '', yddh: '', gddh: '', yb: '', bz: '' }

export const subjectOf = (jsbh: string) => `stock application for ${jsbh}`

/** The application for this device whose result nobody has seen. Its `serial` is the `slsj` that was sent. */
export const unsettledApplication = (jsbh: string) => unsettledRequests().about(subjectOf(jsbh))[0]

function applicationOf({ jsbh, fplxdm, fpzldm, slsl, slsm, agents, agent }: Draft, slsj: string) {
  const { jbrxm = '', zjlx = '', zjhm = '' } = agents[agent] ?? {}
  return { jsbh, fplxdm, fpzldm, slsj, jbrxm, zjlx, zjhm, slfs: '1', slsl, slsm, ...NO_DELIVERY }
}

/** The agent's document number isn't stored: the place in the list finds it again. */
const detailsOf = ({ formId, fpzldm, slsm, agents, agent }: Draft) => ({
  formId,
  fpzldm,
  slsm,
  jbrxm: agents[agent]?.jbrxm ?? '',
  agent: String(agent),
})

/**
 * Applies to the tax office, unless it turns out to have an earlier application whose answer was lost. Resolves with
 * the accepted one; of any other end the user has been told.
 */
export async function sendApplication(draft: Draft): Promise<Found | undefined> {
  const owner = getMerchantId()
  const store = unsettledRequests(owner)
  const subject = subjectOf(draft.jsbh)
  const settle = () => store.remove((request) => request.subject === subject)

  const earlier = await findEarlier(draft)
  if (earlier === 'stop') return undefined
  settle()
  if (earlier !== 'none') return earlier

  const application = applicationOf(draft, formatDateTime(new Date()).replace(/\D/g, ''))
  const { slsj, slsl } = application
  store.add(newUnsettled({ subject, serial: slsj, amount: slsl, details: detailsOf(draft) }))
  const answer = await askDevice(requestXml.olineApplyFPSL(application), {
    wanted: always,
    log: errorLog('申领电子发票发票申领失败', scene, { sentAs: 'olineApplyFPSLXMl' }),
    read: ({ slxh }) => textOf(slxh),
  })
  const isRefused = answer.outcome === 'refused' && !hasNoResultYet(answer.reason)
  if (isRefused || answer.outcome === 'dropped') settle()
  if (isOtherMerchant(owner) || answer.outcome === 'dropped') return undefined
  if (isRefused) return void showFailure(answer, NOTICE)
  if (answer.outcome !== 'done') return void showNotice('申领结果未知，请在申领发票管理中查询')
  settle()
  return { accepted: { ...application, slxh: answer.reply }, isOther: false }
}

/** Asks what became of the unsettled application. With "stop" nothing may be sent, and the user has been told why. */
async function findEarlier(draft: Draft): Promise<Found | 'none' | 'stop'> {
  const { jsbh, fplxdm, agents } = draft
  const { serial: slsj, amount: slsl = '', details = {} } = unsettledApplication(jsbh) ?? {}
  if (!slsj) return 'none'

  const rows: ApplyStatusRecord[] = []
  let isAnyUnderWay = false
  // In this order, so that one that is granted between the two queries is still found.
  for (const clzt of [PROCESSING.underWay, PROCESSING.granted]) {
    const answer = await askApplications(
      { jsbh, fplxdm, slqssj: slsj.slice(0, 8), sljzsj: compactDate(new Date()), slxh: '', clzt },
      { alert: NOTICE, log: errorLog('申领电子发票在线状态查询失败', scene, { refer: { jsbh } }) },
    )
    if (answer.outcome !== 'done') return 'stop'
    rows.push(...answer.reply.rows)
    isAnyUnderWay ||= clzt === PROCESSING.underWay && answer.reply.hasAny
  }

  const row = rows.find((row) => textOf(row.slsj) === slsj)
  if (!row && isAnyUnderWay) void showNotice('正在申领中')
  if (!row) return isAnyUnderWay ? 'stop' : 'none'

  const { fpzldm = '', slsm = '', jbrxm } = details
  const isSent = (agent?: NamedAgent) => agent?.jbrxm === jbrxm
  const agent = isSent(agents[Number(details.agent)]) ? Number(details.agent) : agents.findIndex(isSent)
  const accepted = { ...applicationOf({ ...draft, fpzldm, slsl, slsm, agent }, slsj), slxh: textOf(row.slxh) }
  const isSame =
    slsl === draft.slsl && Object.entries(detailsOf(draft)).every(([name, value]) => details[name] === value)
  return { accepted, isOther: !isSame }
}

/** Gives our back end its copy. The application stands whatever comes of this. */
export const uploadCopy = (accepted: Accepted, unionMerchantId: Code | undefined) =>
  ask(AccountCenter.uploadApplyData({ ...accepted, token: SERVER_ENV.get('TOKEN'), unionMerchantId }), {
    loading: '提交中...',
  })
