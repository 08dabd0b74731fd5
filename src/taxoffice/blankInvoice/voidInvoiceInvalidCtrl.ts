/*
 * Voids the blank paper invoice that is next in the stored device. Choosing a type asks for its
 * current code and number and keeps them in `blank`; the button takes that pair, has it confirmed,
 * sends it and then asks again, so that the following number appears. The same query also serves
 * when the answer to a void is lost: the number it returns is compared with the one that was sent.
 */
import { computed, shallowRef } from 'vue'
import { issuerNames } from '@/invoice/config/issuerNames'
import { isElectronic } from '@/invoice/stored/invoiceRecord'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { askTwin, twinFormOf } from '@/invoiceGateway/askTwin'
import { invoiceDictionary } from '@/invoiceGateway/invoiceDictionary'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { storedDevice } from '@/invoiceGateway/storedDevice'
import { always, showFailure } from '@/services/ask'
import { thisSession } from '@/session/session'
import { getMerchantId, isOtherMerchant, isVaziPlat, platformMerchantId, type Code } from '@/session/user'
import { factsOf } from '@/ui/factRows'
import { passes } from '@/ui/forms/formRules'
import { whileOpen } from '@/ui/navigation'
import { askConfirm, NOTICE, showNotice } from '@/ui/popups'
import { textOf } from '@/ui/text'
import { latest, once } from '@/ui/waiting'
import { errorLog, noChoice } from '../shared'

type BlankInvoice = Record<'fplxdm' | 'fpdm' | 'fphm', string>

const scene = 'voidInvoiceInvalidCtrl'

/**
 * Sends the same void by one of two operations, chosen by `isVaziPlat()`; the second also names
 * the platform's merchant and the operator. `always` keeps the answer wanted after the screen is
 * closed, since the void may have taken effect by then.
 */
function sendVoid(jsbh: string, { fplxdm, fpdm, fphm }: BlankInvoice) {
  const zfr = issuerNames().kpr
  const log = errorLog('空白发票作废失败', scene, { refer: { jsbh, fphm, fpdm } })
  const options = { wanted: always, loading: '空白发票作废中...', log }
  if (isVaziPlat()) return askBackEnd(InvoiceService.fpzf, { zflx: 0, fphm, zfr, jsbh, fplxdm, fpdm }, options)
  const ids = { unionMerchantId: platformMerchantId(), operatorId: getMerchantId() }
  return askBackEnd(InvoiceService.voidInvoiceDiscard, { jsbh, fphm, fpdm, fplxdm, zfr, zflx: 0, ...ids }, options)
}

export function voidInvoiceInvalidCtrl() {
  const { device: jsbh = '', fplxes = [] } = storedDevice()
  const [isOpen, same, newest] = [whileOpen(), thisSession(), latest()]
  const selectedFplx = shallowRef('')
  const blank = shallowRef<BlankInvoice>()

  /** Asks for the current blank invoice of a type, and resolves with it when there is one. */
  async function queryDMHM(fplxdm: string, { silent = false } = {}): Promise<BlankInvoice | undefined> {
    // Taken before the early return, so that going back to no type also makes an answer still on
    // its way unwanted. Clearing `blank` at once keeps the old type's number from being voided
    // under the new one.
    const wanted = newest()
    selectedFplx.value = fplxdm
    blank.value = undefined
    if (!fplxdm || !same() || !isOpen()) return undefined
    const sentAs = twinFormOf('DQFPXX') === 'json' ? 'DQFPCXJson' : 'DQFPCXXml'
    const answer = await askTwin(
      'DQFPXX',
      { jsbh, fplxdm },
      {
        wanted,
        loading: '发票信息查询中...',
        alert: !silent && NOTICE,
        log: { title: '空白发票查询发票失败', scene, sentAs },
        read: ({ dqfpdm, dqfphm }) => ({ fplxdm, fpdm: textOf(dqfpdm).trim(), fphm: textOf(dqfphm).trim() }),
      },
    )
    // A code without a number, or the reverse, can't be voided, so half a pair counts as no blank
    // invoice and `blank` stays undefined.
    if (answer.outcome !== 'done' || !answer.reply.fpdm || !answer.reply.fphm) return undefined
    blank.value = answer.reply
    return answer.reply
  }

  /** A number that has moved on proves nothing: another till may have used it. */
  async function checkLostVoid({ fplxdm, fpdm, fphm }: BlankInvoice): Promise<void> {
    // If 00000012 was sent and is still current, the void didn't happen and a plain network
    // failure is reported. If 00000013 is current now, or this query gives nothing, as it does
    // once the screen is closed, the user is told to check the number first.
    const now = await queryDMHM(fplxdm, { silent: true })
    void showNotice(now?.fpdm === fpdm && now.fphm === fphm ? '网络请求失败' : '作废结果未知，请先核对发票号码')
  }

  const onClickDiscardInvoice = once(async () => {
    // Both are read before the confirmation opens: what is voided is the pair the user was asked
    // about, and a change of merchant in the meantime can be noticed after the answer.
    const [current, owner] = [blank.value, getMerchantId()]
    if (!passes(NOTICE, [selectedFplx.value, '请先选择发票类型'], [current, '当前发票代码或号码为空']) || !current)
      return
    if (!(await askConfirm('确定作废当前空白发票', { title: NOTICE, personal: true }))) return
    const answer = await sendVoid(jsbh, current)
    // The result belongs to the merchant who sent the void, so another one who has logged in since
    // sees no message.
    if (isOtherMerchant(owner) || answer.outcome === 'dropped') return
    if (answer.outcome === 'refused') return void showFailure(answer, NOTICE)
    if (answer.outcome === 'lost') return checkLostVoid(current)
    const closed = showNotice('作废成功')
    // Here the next query, with its own loading text, starts only after the notice has closed;
    // elsewhere it starts right away.
    if (isVaziPlat()) await closed
    await queryDMHM(current.fplxdm)
  }, `void blank invoice of ${jsbh}`)

  const fplxName = invoiceDictionary.fplxDic('B')
  // Electronic types are left out, so a device that has no others offers just the `noChoice`
  // entry.
  const paperTypes = fplxes.filter((fplxdm) => !isElectronic({ fplxdm }))

  return {
    selectedFplx,
    types: [noChoice(), ...paperTypes.map((value) => ({ text: fplxName[value] ?? '', value }))],
    facts: computed(() =>
      factsOf({ 发票代码: blank.value?.fpdm, 发票号码: blank.value?.fphm }).map((fact) => ({ ...fact, strong: true })),
    ),
    chooseType: (fplxdm: Code) => queryDMHM(String(fplxdm)),
    onClickDiscardInvoice,
  }
}
