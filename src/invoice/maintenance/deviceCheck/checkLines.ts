/*
 * Turns the results of a device check into the lines shown to the merchant, with advice at the
 * ones that failed. `checkLines` picks the lines that suit the signed-in user, and the texts and
 * links depend on the platform. It keeps no results itself, so it can be called again after each
 * step of a running check.
 */
import type { CheckInfo } from '@/invoice/device/checkInfo'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isHX, isNBGXUser, isVaziPlat } from '@/session/user'
import { go } from '@/ui/navigation'

/** A text, with a link and more text behind it where the app can help. */
interface Advice {
  text: string
  link?: { text: string; open: () => unknown; after: string }
}

export interface CheckLine {
  label: string
  /** Absent when it wasn't tested. */
  passed?: boolean
  counts?: { label: string; count: string }[]
  advice?: Advice
}

/**
 * The order here is the order in which the counts are shown.
 */
const COUNTED = [
  [INVOICE_TYPE.electronic, '电子发票'],
  [INVOICE_TYPE.roll, '卷式发票'],
  [INVOICE_TYPE.ordinary, '平推普票'],
  [INVOICE_TYPE.special, '平推专票'],
] as const

const goAddGoods = () => go('addInvoiceSPBMDetail')
const goOnlineApply = () => go('onlineApplyVerify')

const RESTRICTED = '您可能未及时抄报，或有发票正在开具中，或有发票未及时上传，'
const NO_GOODS: Advice = {
  text: '尚无可用开票商品，',
  link: { text: '现在添加', open: goAddGoods, after: '或稍后在“发票管理-我的商品-添加”添加商品' },
}

/**
 * A function and not a constant, so the platform is looked up at each call and not once when the
 * module loads.
 */
const adviceTexts = (): Record<'offline' | 'restricted' | 'noBlanks', Advice> =>
  isVaziPlat()
    ? {
        offline: { text: '您的税控盘不在线，请联系您的后台处理' },
        restricted: { text: `${RESTRICTED}请联系后台维护人员处理` },
        noBlanks: { text: '您税控盘中无可用发票，请去税局申领发票' },
      }
    : {
        offline: { text: '您的税控盘不在线，请联系您的业务员处理' },
        restricted: { text: `${RESTRICTED}请联系您的业务员处理` },
        noBlanks: {
          text: '您税控盘中无可用发票，',
          link: { text: '现在申领电子发票', open: goOnlineApply, after: '或去税局申领纸质发票' },
        },
      }

/**
 * Advice needs an explicit `false`. An untested line has `undefined` and stays without advice, so
 * a running check doesn't report failures early.
 */
const line = (label: string, passed: boolean | undefined, advice: Advice): CheckLine => ({
  label,
  passed,
  advice: passed === false ? advice : undefined,
})

export function checkLines(info: CheckInfo): CheckLine[] {
  const { offline, restricted, noBlanks } = adviceTexts()
  // The filter works on text, so a count of 0 becomes "0" and stays, while a type that wasn't
  // counted gives "" and drops out.
  const counts = COUNTED.map(([fplxdm, name]) => ({
    label: `${name} 余量`,
    count: String(info[`${fplxdm}fp`] ?? ''),
  })).filter(({ count }) => count)
  // A line that doesn't apply to the user is `false` and is filtered out at the end. Those without
  // a device line or a blanks line see no trace of it, unlike an untested line, which stays.
  return [
    !isHX() && line('税控盘在线', info.isOnline, offline),
    line('未被限制开票', info.canInvoice, restricted),
    line('是否有开票商品信息', info.hasGoods, NO_GOODS),
    !isHX() && !isNBGXUser() && { ...line('税控盘可用发票检测', info.hasMoreInvoice, noBlanks), counts },
  ].filter((shown): shown is CheckLine => !!shown)
}
