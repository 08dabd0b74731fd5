import { askCanInvoice, meansOffline, type CheckInfo } from '@/invoice/device/checkInfo'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askTwin, twinFormOf } from '@/invoiceGateway/askTwin'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { isUnanswered } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { thisSession } from '@/session/session'
import { is, isHX, isNBGXUser, isVaziPlat } from '@/session/user'
import { textOf } from '@/ui/text'

const LOG = { scene: 'controllers', level: 5 } as const

async function skpxxcx(jsbh?: string): Promise<boolean> {
  const log = { ...LOG, title: '税控盘信息查询', sentAs: 'searchXml' }
  const answer = await askTwin('SKPXXCX', { jsbh }, twinFormOf('SKPXXCX') === 'document' ? { log } : {})
  if (answer.outcome !== 'refused') return answer.outcome === 'done'
  return !meansOffline(answer.reason) && !answer.reason.includes('离线中')
}

/** A device without goods refuses the document, while the JSON reply just has no list. Nothing without an answer. */
async function hasInvoiceGoods(jsbh?: string): Promise<boolean | undefined> {
  const form = isVaziPlat() ? 'json' : 'document'
  const answer = await askTwin('SPBM', { jsbh }, { form, route: 'bassby' })
  // A refusal in JSON counts as a failed relay.
  if (form === 'json' && answer.outcome === 'lost' && !isUnanswered(answer)) return false
  if (!('reply' in answer)) return undefined
  return answer.outcome === 'done' && (form === 'document' || asList(answer.reply.spbm?.group).length > 0)
}

/** Asks how many blank invoices of one type are left. */
function searchInvoice(jsbh: string | undefined, fplxdm: string) {
  const { sblx, nsrsbh, sksbbh } = storedDevice()
  const disk = isVaziPlat()
    ? { sblx: 1, fpzt: '', nsrsbh: '', qtzd: '' }
    : { sblx: is(sblx, '1') ? 2 : 1, fpzt: 1, nsrsbh, qtzd: sksbbh }
  const title = '发票购票信息查询失败'
  return askBackEnd(
    InvoiceService.gpxxcx_json,
    { jsbh, fplxdm, ...disk, lgqxx: '' },
    {
      log: { ...LOG, title, description: title, sentAs: 'GPXXCXJSON' },
      read: ({ data }) => required(textOf(data?.zsyfs)),
    },
  )
}

async function countBlanks(jsbh: string | undefined, types: string[], found: (info: CheckInfo) => void) {
  let hasMoreInvoice = false
  for (const fplxdm of types) {
    const answer = await searchInvoice(jsbh, fplxdm)
    if (answer.outcome === 'dropped') return
    const count = answer.outcome === 'done' ? answer.reply : ''
    found({ [`${fplxdm}fp`]: count })
    hasMoreInvoice ||= Number(count) > 0
    // The types that weren't counted may have invoices left.
    if (answer.outcome === 'lost') return found({ hasMoreInvoice: hasMoreInvoice || undefined })
  }
  found({ hasMoreInvoice })
}

/** Runs the steps one after the other and hands each result to `found`. Stops when the session ends. */
export async function runCheck(jsbh: string | undefined, types: string[], found: (info: CheckInfo) => void) {
  const hasBlanks = types.length > 0 && (isVaziPlat() || !isNBGXUser())
  const steps = [
    !isHX() && (async () => found({ isOnline: await skpxxcx(jsbh) })),
    async () => found({ canInvoice: await askCanInvoice() }),
    async () => found({ hasGoods: await hasInvoiceGoods(jsbh) }),
    hasBlanks && (() => countBlanks(jsbh, types, found)),
  ]
  const sameSession = thisSession()
  for (const step of steps) if (step && sameSession()) await step()
}
