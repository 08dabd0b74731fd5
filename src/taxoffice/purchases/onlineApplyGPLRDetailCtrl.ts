/*
 * Shows one purchased range and enters it into the device on request. A successful entry is
 * acknowledged by the user, marked in the shared `gplrStatus` and followed by a return to the
 * previous screen. `entryLock` builds the lock from the code and first number, so other ranges
 * aren't held up.
 */
import { askDevice } from '@/invoiceGateway/askDevice'
import { requestXml } from '@/invoiceGateway/documents/requestXml'
import type { PurchasedGroup } from '@/invoiceGateway/documents/stockReplies'
import { returnCode } from '@/invoiceGateway/returnCode'
import { always, isFailure, showFailure } from '@/services/ask'
import { getMerchantId, isOtherMerchant } from '@/session/user'
import { factsOf } from '@/ui/factRows'
import { back, whileOpen } from '@/ui/navigation'
import { NOTICE, showAlert } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { errorLog, typeName } from '../shared'
import { entryLock, gplrStatus, statusName, waitsForEntry } from './range'

const log = errorLog('申领发票录入税控盘发票网上申领录入(仅支持税控服务器)失败', 'onlineApplyGPLRDetailCtrl', {
  sentAs: 'olineApplyGPLRXml',
})

export function onlineApplyGPLRDetailCtrl({ item = {}, jsbh }: { item?: PurchasedGroup; jsbh?: string }) {
  const isOpen = whileOpen()

  // The document names its range, so the device takes it once however often it is sent.
  const invoceDistr = once(
    async () => {
      const owner = getMerchantId()
      const answer = await askDevice(requestXml.olineApplyGPLR({ ...item, jsbh }), {
        wanted: always,
        loading: '分发中...',
        words: { refused: returnCode.invoiceApplyEntryError },
        log,
      })
      // The merchant may have changed while the device was working; the result is then dropped
      // without a message or navigation.
      if (isOtherMerchant(owner)) return
      if (isFailure(answer)) void showFailure(answer, NOTICE)
      if (answer.outcome !== 'done') return
      await showAlert('录入成功')
      // Set before going back, because the list screen syncs when it is entered and reads this
      // mark if it is refused.
      gplrStatus.value = 0
      // The user may have left while the entry ran or the alert was open; going back then would
      // close some other screen.
      if (isOpen()) await back()
    },
    entryLock(item.fpdm, item.fphm_q),
  )

  return {
    facts: factsOf({
      '发票类型：': typeName(item.fplx_dm),
      '发票代码：': item.fpdm,
      '起始号码：': item.fphm_q,
      '终止号码：': item.fphm_z,
      '发票份数：': item.fs,
      '处理状态：': statusName(item.gpzt),
    }),
    canBeEntered: waitsForEntry(item),
    invoceDistr,
  }
}
