import { shallowReactive } from 'vue'
import { SERVER_ENV } from '@/platform/configuration'
import { scan } from '@/platform/scanner'
import { ask, showFailure, type AskResult } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { AccountCenter } from '@/services/operations/AccountCenter'
import { EventReport } from '@/services/operations/EventReport'
import { QRMng } from '@/services/operations/QRMng'
import { sessionNumber, thisSession } from '@/session/session'
import { is, isOwnPlatform, unionMerchantId, type Code } from '@/session/user'
import { go } from '@/ui/navigation'
import { askConfirm, showAlert } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'
import { askStoreList, type Store } from './stores'

// The first half of binding a code card, which a home entry starts. The binding screen is in onboarding/codeCard.

interface CardEmployee {
  id: Code
  name: string
  storeId: Code | undefined
}

/** A blank card, and what it can be bound to. */
export interface ScannedCard {
  cardcode: string
  outMerchantId: string
  storeList: Store[]
  /** Reactive: the employees may arrive when the binding screen is open already. */
  staff: { employeeList: CardEmployee[] }
}

const NOT_REGISTERED = '请先完成二维码收款进件'
const NO_STORES = '商户目前暂无门店，请先创建门店后在进行此操作'

/** The first `name=` anywhere behind the first character, up to the next "&". Decodes %XX and %uXXXX. */
function getParameterByName(text: string, name: string): string | undefined {
  const at = text.indexOf(`${name}=`, 1)
  if (at < 0) return undefined
  const [value = ''] = text.slice(at + name.length + 1).split('&')
  return value.replace(/%(?:u([\dA-Fa-f]{4})|([\dA-Fa-f]{2}))/g, (_, unit?: string, byte?: string) =>
    String.fromCharCode(Number.parseInt((unit ?? byte)!, 16)),
  )
}

/** The binding that is stored with a card, as JSON text. Empty for a blank card. */
export const askCardParams = (cardcode: string) =>
  ask(QRMng.query(cardcode), {
    loading: true,
    read({ data }) {
      const [params = ''] = asList<unknown>(required(typeof data === 'object' && data).params)
      return typeof params === 'string' ? params : JSON.stringify(params)
    },
  })

const askRegistration = () =>
  ask(AccountCenter.getPayRegister({ unionMerchantId: unionMerchantId(), gateWay: 1 }), { loading: true })

/** Of our own platform's employees only the enabled ones. Empty when the request fails. */
async function getEmployees(): Promise<CardEmployee[]> {
  const fields = { merchantId: unionMerchantId() }
  const answer: AskResult<CardEmployee[]> = isOwnPlatform()
    ? await ask(EventReport.getEmployee(fields), {
        read: ({ data }) =>
          asList(data)
            .filter(({ isenable }) => is(isenable, '1'))
            .map(({ id, name, store_info }) => ({ id, name, storeId: store_info?.storeId })),
      })
    : await ask(EventReport.getEmployee_QD(fields), { read: ({ result }) => asList(result) })
  return answer.outcome === 'done' ? answer.reply : []
}

/** A refusal means that the card is wrong. A lost connection says nothing about the card, and is shown as it is. */
function endWith(answer: AskResult<unknown>): 'wrongCard' | undefined {
  if (answer.outcome === 'lost') void showFailure(answer)
  return answer.outcome === 'refused' ? 'wrongCard' : undefined
}

/** Scans one card, and opens the binding screen if it is blank. */
async function scanBarcode(staff: ScannedCard['staff']): Promise<'wrongCard' | undefined> {
  const same = thisSession()
  const text = await scan().catch(() => undefined)
  if (text === undefined || !same()) return
  if (!text.includes('/misc/codecard/jump')) return void showAlert('该二维码不能用于绑定码牌')
  const cardcode = getParameterByName(text, 'code')
  if (!cardcode) return 'wrongCard'

  const params = await askCardParams(cardcode)
  if (params.outcome !== 'done') return endWith(params)
  if (params.reply) return 'wrongCard'

  const registration = await askRegistration()
  if (registration.outcome !== 'done') return endWith(registration)
  const outMerchantId = textOf(registration.reply.merchant?.outMerchantId)
  if (!outMerchantId) return void showAlert(NOT_REGISTERED)

  const stores = await askStoreList({ loading: true, alert: true, words: { refused: NO_STORES } })
  if (stores.outcome !== 'done') return
  if (!stores.reply.length) return void showAlert(NO_STORES)
  return void (await go('bindQR', { card: { cardcode, outMerchantId, storeList: stores.reply, staff } }))
}

const showPop = () => askConfirm('该二维码不正确或已经被绑定', { ok: '重新扫描', personal: true })

/** Checks that the merchant can take payments by QR code, and scans until a card is blank or the user gives up. */
export const bindQR = once(
  async () => {
    if (!SERVER_ENV.get('CODE_CARD_HOST')) return void showAlert('当前版本不支持绑定码牌')
    const answer = await askRegistration()
    if (answer.outcome === 'dropped') return
    if (answer.outcome === 'lost') return void showFailure(answer)
    if (answer.outcome === 'refused') return void showAlert(`${textOf(answer.reply.errmsg)} 或 商户尚未进行二维码进件`)
    const isSetUp = asList(answer.reply.bankStatus).some((it) => is(it.bankGateWay, '1', '6') && is(it.status, '6'))
    if (!isSetUp) return void showAlert(NOT_REGISTERED)

    const staff = shallowReactive<ScannedCard['staff']>({ employeeList: [] })
    void getEmployees().then((employees) => (staff.employeeList = employees))
    let scans = true
    while (scans) scans = (await scanBarcode(staff)) === 'wrongCard' && (await showPop())
  },
  () => `bindQR ${sessionNumber()}`,
)
