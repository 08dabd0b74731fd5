import { computed, shallowRef } from 'vue'
import { thisSession } from '@/account/session'
import { getMerchantId, isSignedIn } from '@/account/user'
import { getAppEntryList } from '@/guards/entries'
import { NaviInvoice, showCashierModalModal } from '@/guards/navigation'
import { bannerlist, bannerlistOriginal, type Banner } from '@/merchant/banners'
import { getMerchantQyxz } from '@/merchant/reducedRate'
import { checkForReprintSimkeyInvoice, showSearchModal } from '@/pending'
import { initMsgFields } from '@/push/cardOrder'
import { CommonTools } from '@/services/CommonTools'
import { edition, isSensitiveModel } from '@/services/configuration'
import { MerchantService } from '@/services/MerchantService'
import { isDone, type ServerReply } from '@/services/RequestSrvData'
import { updateApplication } from '@/services/update'
import { go, nameScreen, onBeforeEnter, screens } from '@/ui/navigation'
import { forgetSwitches, initHomepageStatistic, refreshStatistic } from './statistic'

export function merchantLogonIndexCtrl() {
  const merchantId = getMerchantId()
  const isPulled = shallowRef(false)
  const awaitsEntries = shallowRef(isSignedIn())

  nameScreen('首页')
  forgetSwitches()
  void loadBanners()
  const FooterText = footerText()
  if (isSignedIn()) void getAppEntryList(merchantId).then(() => (awaitsEntries.value = false))
  void getMerchantQyxz()

  onBeforeEnter(() => {
    const cameBackFrom = screens.ahead?.name
    screens.clearHistory()
    initMsgFields()
    checkForReprintSimkeyInvoice(cameBackFrom)
    initHomepageStatistic()
  })

  return {
    merchantId,
    awaitsEntries,
    FooterText,
    hasFooter: edition.appNameChinese === '铺易宝',
    isPulled,
    /** The pull ends at once: some of what it asks for may never answer. */
    pullToRefresh() {
      initHomepageStatistic()
      isPulled.value = false
    },
    openBanner({ redirect_path, redirect_url }: Banner) {
      const address = redirect_path || redirect_url
      if (address) CommonTools.openOuterURL(address)
    },
    openStatistic: () => go('tab.statistic'),
    showCashierModalModal,
    showSearchModal,
    NaviInvoice,
    refreshStatistic,
    updateApplication,
  }
}

async function loadBanners(): Promise<void> {
  const merchantId = getMerchantId()
  if (!merchantId) return
  const same = thisSession()
  const reply = await answerOf(
    MerchantService.getBannerWithPolicyUrl({
      plat_id: '20002',
      plat_position: '1',
      merchant_id: merchantId,
      status: 1,
    }),
  )
  if (!same() || !isDone(reply) || !Array.isArray(reply.result)) return
  bannerlist.value = reply.result.length ? reply.result : bannerlistOriginal
}

/** The terminal may name its model after the back end has answered. */
function footerText() {
  const reply = shallowRef<ServerReply>()
  void answerOf(MerchantService.getMerchantConfigInfo({ merchantId: getMerchantId(), type: 'sensitive' })).then(
    (answer) => (reply.value = answer),
  )
  return computed(() => {
    if (!reply.value) return ''
    const withoutMaker = String(reply.value.result?.channels_info?.otherConfig) === '1' || isSensitiveModel()
    return isDone(reply.value) && withoutMaker ? '为新零售融合赋能' : '柯维融合，为新零售融合赋能'
  })
}

/** No answer at all counts like a refusal. */
const answerOf = (asked: Promise<ServerReply>): Promise<ServerReply> => asked.catch(() => ({}))
