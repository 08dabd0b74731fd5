/*
 * Handles sending an electronic invoice again and the state of its button. `isSend` marks an
 * invoice as sent, `no_click` blocks the button after an attempt and `times` feeds the countdown
 * text. A watcher restores `isSend` from the stored sends when the record changes, and
 * `resendMessageForInvoice` updates all three.
 */
import { computed, shallowRef, watch, type Ref } from 'vue'
import { hasStatus, STATUS } from '@/invoice/stored/invoiceRecord'
import { resendInvoice } from '@/invoice/stored/resendInvoice'
import { INVOICE_TYPE } from '@/invoiceGateway/invoiceTypes'
import { isFailure } from '@/services/ask'
import { CommonTools } from '@/services/CommonTools'
import type { InvoiceRecord } from '@/services/replies/invoices'
import { isVaziPlat } from '@/session/user'
import { askText } from '@/ui/popups'
import { delay, once } from '@/ui/waiting'
import { namesInvoice, INVOICE_DETAIL_SCENE, type DetailParams } from './scene'
import { hasSendMessage, saveSendCount } from './sendCount'

const PAUSE_SECONDS = 30

/** Whether there is an electronic invoice to send again or to link to. */
export const isShowEinvoice = (record: InvoiceRecord) =>
  (record.fplxdm === INVOICE_TYPE.electronic || (record.fplxdm === INVOICE_TYPE.electronicSpecial && isVaziPlat())) &&
  hasStatus(record, STATUS.issued, STATUS.printed, STATUS.selfServiceDone)

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

/** Sending the shown electronic invoice again: once, and after a failure only when 30 s have passed. */
export function resend(params: DetailParams, item: Ref<InvoiceRecord | undefined>) {
  const isSend = shallowRef(false)
  const no_click = shallowRef(false)
  const times = shallowRef(0)
  // Reading and saving must use the same key, so both go through here. The screen's serial number
  // comes first, then number and code joined ("123" and "456" give "123456"), and last the serial
  // number of the shown record.
  const invoiceKey = () => params.fpqqlsh || `${params.fphm ?? ''}${params.fpdm ?? ''}` || item.value!.fpqqlsh

  watch(item, (record) => {
    if (namesInvoice(params) && record?.fplxdm === INVOICE_TYPE.electronic) isSend.value = hasSendMessage(invoiceKey())
  })

  async function countDown(): Promise<void> {
    // Shows 29 after the first second and reaches 0 after 30, when the countdown text becomes
    // empty and the button is freed.
    for (let left = PAUSE_SECONDS - 1; left >= 0; left--) {
      await delay(1000)
      times.value = left
    }
    no_click.value = false
  }

  const resendMessageForInvoice = once(async () => {
    if (isSend.value || no_click.value) return
    const { fpqqlsh, sprsjh } = item.value!
    const input = { value: withoutBlanks(sprsjh ?? ''), formatter: withoutBlanks, lifts: true }
    const contact = await askText('请输入手机/邮箱', input, { title: '电子发票重发', personal: true })
    if (contact === '') CommonTools.showPopup('手机/邮箱不能为空')
    // Empty text has just been answered with a message. Any other missing value, such as a
    // cancelled prompt, ends without one.
    if (!contact) return

    const answer = await resendInvoice(fpqqlsh, contact, INVOICE_DETAIL_SCENE)
    if (answer.outcome === 'dropped') return
    // A dropped request has already returned, so it leaves the button usable. After a success
    // nothing clears this block, because the countdown runs for failures.
    no_click.value = true
    // Not awaited, so this call can finish while the countdown runs on.
    if (isFailure(answer)) void countDown()
    // A refusal because the invoice was already sent counts as sent too, and is saved like a
    // success.
    if (answer.outcome === 'done' || (answer.outcome === 'refused' && answer.reason.includes('请勿重复发送电子发票'))) {
      isSend.value = true
      saveSendCount(invoiceKey())
    }
  })

  return {
    isSend,
    no_click,
    intervaltimes: computed(() => (times.value ? `(${times.value})s` : '')),
    resendMessageForInvoice,
  }
}
