/*
 * Sets up the home page. Creating it loads the banners, the footer and, for a signed-in user, the
 * entries; each entering clears the screen history and starts the message order, the reprint check
 * and the figures. Late arrivals load the banners, footer and figures again, and a new day starts
 * the statistic anew. Banners live in a shared list, from which both the pictures and the taps on
 * them are served.
 */
import { computed, shallowRef, watch } from 'vue'
import { NaviInvoice, showCashierModalModal } from '@/guards/guardedScreens'
import { forgetSwitches, initHomepageStatistic, initStatistic, refreshStatistic } from '@/homeFigures/statistic'
import { checkForReprintSimkeyInvoice } from '@/invoice/simkey/reprintSimkey'
import { fetchLostEntries, getAppEntryList, lateArrivals } from '@/merchant/appEntries'
import { bannerlist, bannerlistOriginal } from '@/merchant/banners'
import { mayNameMaker } from '@/merchant/maker'
import { getMerchantQyxz } from '@/merchant/reducedRate'
import { isMainEdition } from '@/platform/configuration'
import { initMsgFields } from '@/push/cardOrder'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { CommonTools } from '@/services/CommonTools'
import { MerchantService } from '@/services/MerchantService'
import { updateApplication } from '@/services/update'
import { getMerchantId, isSignedIn } from '@/session/user'
import { currentDay } from '@/state/currentDay'
import { showDialog } from '@/ui/dialogs'
import { go, nameScreen, onEnter, screens } from '@/ui/navigation'

export function merchantLogonIndexCtrl() {
  // Read once, so `loadEntries` keeps asking for this merchant, whereas `loadBanners` reads the id
  // afresh at each call.
  const merchantId = getMerchantId()
  const isPulled = shallowRef(false)
  const awaitsEntries = shallowRef(false)
  const mayName = shallowRef<() => boolean>()
  // Stays undefined until `mayNameMaker` has answered. The ref holds a function, not its result,
  // so the prefix is decided when the text is computed.
  const FooterText = computed(() => mayName.value && `${mayName.value() ? '柯维融合，' : ''}为新零售融合赋能`)

  nameScreen('首页')
  forgetSwitches()
  loadBannersAndFooter()
  if (isSignedIn()) void loadEntries()
  void getMerchantQyxz()

  function loadBannersAndFooter(): void {
    void loadBanners()
    void mayNameMaker().then((may) => (mayName.value = may))
  }
  // The flag is up only while the request runs. A caller can use this again for a retry, since
  // nothing here depends on the first call.
  async function loadEntries(): Promise<void> {
    awaitsEntries.value = true
    await getAppEntryList(merchantId)
    awaitsEntries.value = false
  }
  watch(lateArrivals, () => {
    loadBannersAndFooter()
    initHomepageStatistic()
  })
  watch(currentDay, initStatistic)

  onEnter(() => {
    screens.clearHistory()
    initMsgFields()
    checkForReprintSimkeyInvoice()
    initHomepageStatistic()
  })

  return {
    merchantId,
    awaitsEntries,
    loadEntries,
    FooterText,
    hasFooter: isMainEdition(),
    isPulled,
    /** The pull ends at once: some of what it asks for may never answer. */
    pullToRefresh() {
      initHomepageStatistic()
      fetchLostEntries()
      isPulled.value = false
    },
    banners: computed(() => bannerlist.value.map(({ image_url }) => image_url)),
    openBanner(slide: number) {
      // A slide outside the list gives an empty object and so opens nothing. The path wins over
      // the URL, and an empty path falls through to it.
      const { redirect_path, redirect_url } = bannerlist.value[slide] ?? {}
      const address = redirect_path || redirect_url
      if (address) CommonTools.openOuterURL(address)
    },
    openStatistic: () => go('tab.statistic'),
    showCashierModalModal,
    showSearchModal: () => showDialog('searchModal'),
    NaviInvoice,
    refreshStatistic,
    updateApplication,
  }
}

/**
 * Without a merchant nothing is asked, and a failed or empty answer leaves the current banners in
 * place. Banners without a picture are dropped before storing, so a slide's index fits the stored
 * list: of three banners with one lacking its picture, two remain. If none remains,
 * `bannerlistOriginal` is shown.
 */
async function loadBanners(): Promise<void> {
  const merchantId = getMerchantId()
  if (!merchantId) return
  const asked = { plat_id: '20002', plat_position: '1', merchant_id: merchantId, status: 1 }
  const answer = await ask(MerchantService.getBannerWithPolicyUrl(asked))
  if (answer.outcome !== 'done' || !answer.reply.result) return
  const banners = asList(answer.reply.result).filter(({ image_url }) => image_url)
  bannerlist.value = banners.length ? banners : bannerlistOriginal
}
