/*
 * Edits the names that invoices carry and the two printer mailboxes. Saving trims and checks the
 * fields, stores them all on the phone, and then sends the names to the server. The mailboxes are
 * not part of that request.
 */
import { reactive } from 'vue'
import { ask } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import { MerchantService } from '@/services/MerchantService'
import { getMerchantId, isNingboUser } from '@/session/user'
import { passes } from '@/ui/forms/formRules'
import { NOTICE, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { issuerInfo, storeIssuerInfo, type InvoiceIssuerInfo } from '../issuerNames'

const MAILBOX = /\w[-\w.+]*@([A-Za-z0-9][-A-Za-z0-9]+\.)+[A-Za-z]{2,14}/

/**
 * For Ningbo users a limit of 12 replaces both the 20 of the issuer and the 16 of the other two
 * names.
 */
const fits = (name: string, longest: number) => CommonTools.gblen(name) <= (isNingboUser() ? 12 : longest)
const isMailboxOrEmpty = (text: string) => !text || MAILBOX.test(text)

/**
 * A missing issuer is reported by itself, before the other checks run. Reviewer, payee and
 * mailboxes may be empty.
 */
const isValid = ({ kpr, fhr, skr, yingmeiMail, deshiyunMail }: InvoiceIssuerInfo) =>
  passes([kpr, '开票人不能为空']) &&
  passes(
    NOTICE,
    [fits(kpr, 20), '开票人过长'],
    [fits(fhr, 16), '复核人过长'],
    [fits(skr, 16), '收款人过长'],
    [isMailboxOrEmpty(yingmeiMail), '请输入正确的映美邮箱地址'],
    [isMailboxOrEmpty(deshiyunMail), '请输入正确的得实云邮箱地址'],
  )

export function invoiceInfoConfigCtrl() {
  // Absent names arrive here as "管理员", so saving an untouched form stores that text as the
  // merchant's own choice.
  const info = reactive(issuerInfo())

  const saveConfigInfo = once(async () => {
    // Trimming comes before the check, so an issuer made of blanks counts as empty and is refused.
    for (const name of ['kpr', 'fhr', 'skr', 'yingmeiMail', 'deshiyunMail'] as const) info[name] = info[name].trim()
    if (!isValid(info)) return
    // Invoices read the phone's copy, so it counts whatever the server answers.
    storeIssuerInfo(info)
    const merchantId = getMerchantId()!
    const value = JSON.stringify({ merchantId, kpr: info.kpr, fhr: info.fhr, skr: info.skr })
    const answer = await ask(MerchantService.saveConfig(merchantId, 'vovudoru_invoice_config', value, ''), {
      loading: '保存中...',
      words: { from: ['msg', 'errmsg'] },
      log: {
        service: 2,
        title: '开票人信息保存失败',
        scene: 'InvoiceInfoConfigCtrl',
        refer: { saveConfigRequest: value },
      },
    })
    if (answer.outcome !== 'dropped') void showAlert(answer.outcome === 'done' ? '保存成功' : '保存失败')
  })

  return { info, saveConfigInfo }
}
