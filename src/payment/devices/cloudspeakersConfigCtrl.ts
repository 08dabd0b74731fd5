/*
 * Runs a page that lists the merchant's speakers, binds another by scanning its code and switches
 * a speaker's push setting. The list loads on entry. A binding or a push change refreshes it only
 * after the back end has accepted the request, so the rows come from there and aren't patched
 * locally.
 */
import { scan } from '@/platform/scanner'
import type { Speaker } from '@/services/replies/payments'
import type { Fact } from '@/ui/Facts.vue'
import { passes } from '@/ui/forms/formRules'
import { wholeList } from '@/ui/lists/pagedList'
import { onEnter, whileOpen } from '@/ui/navigation'
import { askText, askWith, NOTICE } from '@/ui/popups'
import { once } from '@/ui/waiting'
import { askSpeakers, bindCloudspeakers, getQueryVariable, isPushOn, setPushStatus } from './speakers'
import pushManageModal from './templates/pushManageModal.vue'

const factsOf = (speaker: Speaker): Fact[] => [
  { label: '序列号', value: speaker.sn, missing: '' },
  { label: '调拨单号', value: speaker.transfers_no, missing: '' },
  { label: '产品系列', value: speaker.product_series, missing: '' },
  { label: '设备名称', value: speaker.device_name, missing: '' },
  { label: '绑定时间', value: speaker.updated_at, missing: '' },
]

export function cloudspeakersConfigCtrl() {
  const isOpen = whileOpen()
  const speakers = wholeList(askSpeakers, { key: ({ sn }) => sn })
  const refresh = () => void speakers.refresh()
  onEnter(speakers.load)

  const handleScanBind = once(async () => {
    const text = await scan().catch(() => undefined)
    // A rejected scan and a page left during the scan both end the binding silently.
    if (text === undefined || !isOpen()) return
    // A code without sn gives ''. The prompt still opens, and the rule after it refuses the empty
    // number before a request goes out.
    const sn = getQueryVariable(text, 'sn')
    if ((await askText('', { value: sn, readonly: true }, { title: NOTICE, personal: true })) === undefined) return
    if (passes(NOTICE, [sn, '序列号不正确']) && (await bindCloudspeakers(sn))) refresh()
  })

  const managePush = once((speaker: Speaker) => {
    async function handlePushChange(on: boolean): Promise<void> {
      if (await setPushStatus(speaker.sn, on)) refresh()
    }
    return askWith(pushManageModal, { wasOn: isPushOn(speaker), handlePushChange }, { personal: true })
  })

  return { speakers, factsOf, refresh, handleScanBind, managePush }
}
