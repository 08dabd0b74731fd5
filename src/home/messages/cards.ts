/*
 * Builds the message cards of the home page. `MsgFields` gives the kinds and their order, lowest
 * `MsgSeq` first, and is copied before sorting so that the shared array isn't changed. `CARDS`
 * adds what only a card needs, and a kind without an entry there is dropped. The kind itself
 * supplies the newest message, its texts and its button.
 */
import { computed } from 'vue'
import { checklogin } from '@/guards/access'
import { messageCenter, quaryExcessInvoiceMsg, queryVovudOruSystemMsg, systemMessageFun } from '@/guards/guardedScreens'
import { switches } from '@/homeFigures/statistic'
import { phoneFeatures } from '@/platform/configuration'
import { MsgFields, type CardKind } from '@/push/cardOrder'
import { isMerchant, isSignedIn } from '@/session/user'
import { unread } from '@/state/unread'
import { onHoldMoreOperator } from './deletion'
import { OVER_LIMIT, PAYMENTS, TAX_REPORTS, type ListedKind } from './kinds'

/**
 * What a card adds to its kind. `isShown` is a function so that it is asked whenever the cards are
 * computed, not once at loading.
 */
interface Card {
  kind: ListedKind
  title: string
  icon: string
  isShown: () => unknown
  openList: () => void
}

/** Orders have no card. */
const CARDS: Partial<Record<CardKind, Card>> = {
  trans_complete: {
    kind: PAYMENTS,
    title: '收款消息',
    icon: 'gold-coin',
    // All three conditions have to hold, so turning off the payment switch hides the card even on
    // a phone that supports it.
    isShown: () => phoneFeatures.posTypeShow && phoneFeatures.intactMode && switches.paymentMsg,
    openList: systemMessageFun,
  },
  invoice_limit_exceed: {
    kind: OVER_LIMIT,
    title: '超额发票消息',
    icon: 'warning',
    isShown: isMerchant,
    openList: quaryExcessInvoiceMsg,
  },
  vovudOru_System_Msg: {
    kind: TAX_REPORTS,
    title: '抄报税消息',
    icon: 'todo-list',
    isShown: () => true,
    openList: queryVovudOruSystemMsg,
  },
}

function shown({ kind, title, icon, openList }: Card) {
  const { item, count } = kind.fetch.newest()
  const more = () => messageCenter(kind.tabNo)
  // A kind without a button of its own gets "查看", which opens its tab in the message centre and
  // ignores the message passed to it.
  const { text, act } = kind.button ?? { text: '查看', act: more }
  return {
    title,
    icon,
    count,
    // Without a count nobody knows that there is no message.
    emptyText: count === undefined && isSignedIn() ? '--' : `暂无${title}`,
    isUnread: unread[kind.flag] > 0,
    newest: item && { texts: { ...kind.texts(item), content: undefined }, button: text, act: () => act(item) },
    more,
    openList,
    // The sign-in check comes before the sheet, so the deletion of a whole kind can't start
    // without passing it.
    hold: () => checklogin(false, () => onHoldMoreOperator(kind)),
  }
}

/** The home page's cards: the kind whose message came last stands first. */
export const messageCards = () =>
  computed(() =>
    [...MsgFields.value]
      .sort((a, b) => a.MsgSeq - b.MsgSeq)
      .map(({ message_type }) => CARDS[message_type])
      .filter((card): card is Card => !!card?.isShown())
      .map(shown),
  )
