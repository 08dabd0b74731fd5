/*
 * Lets the user pick a device and an invoice type and finds out whether a new application can
 * start from them. Pressing on runs three device queries in turn under one loading text:
 * applications under way, agents, base data. The results of the last two travel with the device
 * and the type as one hand-off to `onlineApplyDetail`. An application already under way, or a
 * query that doesn't end as `done`, stops the run, and the user stays on this screen.
 */
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { AgentsReply, BaseDataReply } from '@/invoiceGateway/documents/stockReplies'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import type { Fields } from '@/services/backend/reply'
import { compactDate, DAY_MS } from '@/ui/dates'
import { passes } from '@/ui/forms/formRules'
import { go, whileOpen } from '@/ui/navigation'
import { withLoading } from '@/ui/overlay'
import { NOTICE, showNotice } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { askApplications, PROCESSING } from '../applicationStatus'
import { deviceChoice } from '../deviceChoice'
import { errorLog } from '../shared'
import type { HandOff } from './handOff'

const scene = 'onlineApplyVerifyCtrl'

export function onlineApplyVerifyCtrl() {
  const isOpen = whileOpen()
  const choice = deviceChoice({
    label: '机身设备',
    loading: '加载中...',
    scene,
    type: { label: '发票类型', logTitle: '申领电子发票岫联平台设备详情查询失败' },
  })

  const options = (title: string, refer: Fields) => ({
    wanted: isOpen,
    alert: NOTICE,
    log: errorLog(title, scene, { refer }),
  })

  function onlineApplyStatus(jsbh: string, fplxdm: string) {
    // The period ends today and starts 30 days earlier: asked on 31 January, it begins on 1
    // January. An application sent before that doesn't stop a new one here.
    const days = { slqssj: compactDate(new Date(Date.now() - 30 * DAY_MS)), sljzsj: compactDate(new Date()) }
    const query = { jsbh, fplxdm, ...days, slxh: '', clzt: PROCESSING.underWay }
    return askApplications(query, options('申领电子发票在线状态查询失败', { jsbh }))
  }

  function onlineApplyJBRCX(jsbh: string, fplxdm: string) {
    const query = { jsbh, fplxdm, flag: 0 }
    return askDevice<AgentsReply>(requestXml.olineApplyJBRCX(query), options('申领电子发票经办人查询失败', query))
  }

  const onlineApplyZBXXCX = (jsbh: string) =>
    askDevice<BaseDataReply>(
      requestXml.olineApplyZBXXCX({ jsbh }),
      options('申领电子发票发票申领准备信息查询失败', { jsbh }),
    )

  async function check(jsbh: string, fplx: string): Promise<HandOff | undefined> {
    const status = await onlineApplyStatus(jsbh, fplx)
    if (status.outcome !== 'done') return undefined
    // Comes first because it can make the other two queries pointless. `void` turns the notice
    // into undefined, which the caller takes as "don't go on".
    if (status.reply.hasAny) return void showNotice('正在申领中')
    const agents = await onlineApplyJBRCX(jsbh, fplx)
    if (agents.outcome !== 'done') return undefined
    const baseData = await onlineApplyZBXXCX(jsbh)
    if (baseData.outcome !== 'done') return undefined
    const { nsrsbh, pzhdxx } = baseData.reply
    return { jbrxx: agents.reply.group, nsrsbh, pzhdxx, jsbh, fplx }
  }

  const onlineApplyVerify = once(async () => {
    const { kpsb, fplx } = choice
    const isComplete = passes(
      [kpsb, '请选择申领发票设备'],
      [fplx, '请选择发票类型'],
      [fplx === INVOICE_TYPE.electronic, '目前只支持电子发票申领'],
    )
    // Stays false when a rule fails, and then no query is sent.
    const fpslobj = isComplete && (await withLoading('检验中...', () => check(kpsb, fplx)))
    if (fpslobj) await go('onlineApplyDetail', { fpslobj })
  })

  return { choice, onlineApplyVerify }
}
