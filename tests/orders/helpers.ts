import { backend, openScreen, phone, seen, settled } from '../world'

export const DETAIL = '/api/order/detail'
export const UNKNOWN = '温馨提示: 结果未知，请核对订单'

/** The last digits of the simulated shop's orders. */
export const ORDER = {
  new: 700012,
  newJd: 700013,
  withDada: 700009,
  unpaid: 700014,
  accepted: 700015,
  storeWithoutWays: 700016,
  refund: 700017,
  ownJd: 700018,
  crowdJd: 700019,
  notPickedUp: 700020,
  pickUpAudit: 700021,
  undelivered: 700022,
  refused: 700023,
  cancellation: 700024,
  twoExceptions: 700025,
  invoiced: 700026,
}

export const orderOf = (number: number) => backend.shop.orders.find((it) => it.unionOrderId.endsWith(String(number)))!

export async function openOrder(number: number): Promise<string> {
  const { unionOrderId } = orderOf(number)
  await openScreen('orderDetailsView', { unionOrderId })
  return unionOrderId
}

/** Opens the detail on this response, whatever the shop holds. */
export async function openRecord(result: object): Promise<void> {
  backend.answer(DETAIL, { code: 0, result, extra: 'kept' })
  await openScreen('orderDetailsView', { unionOrderId: 'U1' })
}

/** The top screen's text: the one that slides out is still in the page. */
const topScreen = () => [...document.querySelectorAll('.screen')].filter((it) => !it.closest('.van-popup')).pop()!
export const shown = () => seen(topScreen())
export const footer = () => [...topScreen().querySelectorAll('.screen-footer button')].map((it) => seen(it))

/** The open popups as "title: message", without closing them. */
export async function openPopups(): Promise<string[]> {
  const { popups } = await import('@/ui/popups')
  return popups.filter(({ open }) => open).map((it) => `${it.title}: ${it.props?.message ?? it.message}`)
}

/** Types into the newest prompt. */
export async function typeAnswer(text: string): Promise<string> {
  const input = [...document.querySelectorAll<HTMLInputElement>('.van-dialog input')].pop()!
  input.value = text
  input.dispatchEvent(new Event('input'))
  await settled()
  return input.value
}

export async function pressBack(): Promise<void> {
  phone.pressBack()
  await settled()
}

export const count = (path: string) => backend.sentTo(path).length

/** The fields of the last request in their order, without the envelope. */
export const ownFields = (path: string) =>
  decodeURIComponent(
    backend
      .sentTo(path)
      .pop()!
      .body.replace(/&appID=.*/, '')
      .replace(/\+/g, ' '),
  )
