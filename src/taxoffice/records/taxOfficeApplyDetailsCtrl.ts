/*
 * Shows one application record, found by its serial number, as sections for the invoice, the
 * delivery and the attached photo. It is loaded at each entry, on request, and again when a photo
 * has been stored for the same serial. `load` fills `invoiceDetails`, from which the sections are
 * computed, and only the newest load may write there.
 */
import { computed, shallowRef } from 'vue'
import { takePhoto2 } from '@/invoice/maintenance/photo/applicationPhoto'
import { onPhotoStored } from '@/invoice/maintenance/photo/openDetail'
import type { TaxOfficeRecord } from '@/services/replies/taxOffice'
import { factsOf } from '@/ui/factRows'
import type { LoadState } from '@/ui/loadState'
import { onEnter } from '@/ui/navigation'
import { textOf } from '@/ui/text'
import { latest, once } from '@/ui/waiting'
import { askForLogin, askRecords, deliveryText, hasFailed, isRejected, recordStatusText } from './taxOfficeRecord'

/**
 * A record gets at most one reason line, and rejection is tested first: one that counts as both
 * rejected and failed shows `errmsg` as the reason for rejection. Without `delivery` that section
 * is missing, and only a rejected record lets its photo be taken again.
 */
function sectionsOf(record: TaxOfficeRecord) {
  const { fpqqlsh, invoiceDate, errmsg, invoiceImg, delivery } = record
  const invoice = [
    ...factsOf({ '发票请求流水号：': fpqqlsh }, '-'),
    ...factsOf({ '开票申请时间：': invoiceDate, '开票状态：': recordStatusText(record) }),
    ...factsOf(isRejected(record) ? { '驳回原因：': errmsg } : hasFailed(record) ? { '失败原因：': errmsg } : {}, '-'),
  ]
  const deliveryValues = delivery && {
    '配送费：': delivery.fee,
    '配送状态：': deliveryText(record),
    '联系人：': delivery.receiverContacts,
    '联系方式：': delivery.receiverPhone,
    '配送地址：': delivery.address,
  }
  return {
    invoice,
    delivery: deliveryValues && factsOf(deliveryValues, '-'),
    attachment: invoiceImg !== '' && { photo: textOf(invoiceImg), canRetake: isRejected(record) },
  }
}

export function taxOfficeApplyDetailsCtrl({ fpqqlsh = '' }: { fpqqlsh?: string }) {
  const newest = latest()
  const invoiceDetails = shallowRef<TaxOfficeRecord>()
  // Starts as `loading` when there is a serial, so the screen doesn't look finished before the
  // first load has begun.
  const state = shallowRef<LoadState>(fpqqlsh ? 'loading' : 'done')

  async function load(): Promise<void> {
    // Without a serial number the back end would list other records.
    if (!fpqqlsh) return
    state.value = 'loading'
    const answer = await askRecords({ fpqqlsh }, newest())
    if (answer.outcome === 'dropped') return
    state.value = answer.outcome === 'done' ? 'done' : 'failed'
    // An answer without rows keeps the record already shown instead of blanking the screen.
    if (answer.outcome === 'done') invoiceDetails.value = answer.reply.rows[0] ?? invoiceDetails.value
  }

  // Photos stored for other records are ignored. For this one a reload is needed, since the
  // sections show what the back end returned last.
  onPhotoStored((serial) => serial === fpqqlsh && void load())
  onEnter(() => {
    askForLogin()
    return load()
  })

  return {
    sections: computed(() => invoiceDetails.value && sectionsOf(invoiceDetails.value)),
    state,
    load,
    retake: once(() => takePhoto2(fpqqlsh)),
  }
}
