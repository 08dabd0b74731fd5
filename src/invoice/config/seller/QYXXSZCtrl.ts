/*
 * Shows and saves the seller's address with telephone and bank with account, as the tax device
 * holds them. Entering the screen loads both texts into the form. Saving checks their lengths
 * first, then sends each text whole and also in two parts.
 */
import { reactive } from 'vue'
import { askTwin, twinFormOf } from '@/invoiceGateway/askTwin'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { isFailure, showFailure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { passes } from '@/ui/forms/formRules'
import { back, onEnter, whileOpen } from '@/ui/navigation'
import { NOTICE, showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { once } from '@/ui/waiting'

/** The device requires two non-empty parts and prints them joined, so it doesn't matter where they are split. */
function splitAtLast(text: string): [string, string] {
  const characters = Array.from(text)
  // The length check has to run before this: with an empty text, `pop` would give undefined.
  // "AB12" becomes "AB1" and "2".
  const last = characters.pop()!
  return [characters.join(''), last]
}

/**
 * Blanks at the ends don't count, so "A " has length one and is turned down.
 */
const isLongEnough = (text: string) => Array.from(text.trim()).length > 1

export function QYXXSZCtrl() {
  const jsbh = storedDevice().device
  const isOpen = whileOpen()
  const form = reactive({ dzdh: '', yhzh: '' })

  onEnter(async () => {
    const answer = await askTwin('QYXXCX', { jsbh }, { loading: '企业信息查询中...' })
    if (answer.outcome === 'done')
      Object.assign(form, { dzdh: textOf(answer.reply.dzdh), yhzh: textOf(answer.reply.yhzh) })
    if (!isFailure(answer)) return
    // A JSON platform that answers "不支持" can't serve this screen, so the user is told and taken
    // back. After other failures the screen stays open.
    if (twinFormOf('QYXXCX') !== 'json' || !answer.text.includes('不支持')) return showFailure(answer, NOTICE)
    await showNotice(answer.text, { personal: true })
    // The user may have left while the notice was open, and going back then would close a
    // different screen.
    if (isOpen()) await back()
  })

  const onClickSetQYXX = once(async () => {
    const isComplete = passes(
      NOTICE,
      [isLongEnough(form.dzdh), '营业地址、电话号码输入内容长度必须大于一'],
      [isLongEnough(form.yhzh), '银行名称、账号输入内容长度必须大于一'],
    )
    if (!isComplete) return
    const [dz, dh] = splitAtLast(form.dzdh)
    const [yh, zh] = splitAtLast(form.yhzh)
    const answer = await askTwin('QYXXSZ', { jsbh, ...form, dz, dh, yh, zh }, { loading: '保存中...', alert: NOTICE })
    if (answer.outcome === 'done') CommonTools.showPopup('保存成功')
  })

  return { form, onClickSetQYXX }
}
