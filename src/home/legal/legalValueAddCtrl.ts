/*
 * Drives a screen that offers listed products and leads into an outside mall. The list is loaded
 * on entry and refreshed when the app resumes while this screen is open. The slides and the slide
 * taps read the same rows, so a slide's index is also the index of the product it opens. Both
 * kinds of tap log an event first and then go through one opener, which hands the rewritten
 * address to the native side.
 */
import { computed, onUnmounted } from 'vue'
import { SERVER_ENV } from '@/platform/configuration'
import { NativeBridge } from '@/platform/native'
import { onResume } from '@/platform/phone'
import { baiduEvent } from '@/services/analytics'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { encode } from '@/services/backend/formEncoding'
import { RequestSrvData } from '@/services/backend/RequestSrvData'
import { isFirstTap } from '@/services/openAddress'
import { EventReport } from '@/services/operations/EventReport'
import type { ListedProduct } from '@/services/replies/merchant'
import { isPartnerPlatform, user } from '@/session/user'
import { wholeList } from '@/ui/lists/pagedList'
import { onEnter, whileOpen } from '@/ui/navigation'

const PARTNER_CHANNEL = 2

/**
 * The path has to bring its own leading slash: "/a.png" becomes the host followed by
 * "/storage/a.png". A missing path gives undefined, not an address without a file.
 */
const storedPicture = (path?: string) => (path ? `${SERVER_ENV.get('HOST')}/storage${path}` : undefined)

const toProduct = ({ product_info, specID, lastOrder }: ListedProduct) => ({
  productName: product_info?.productName,
  imageURL: storedPicture(product_info?.imageURL),
  adUrl: storedPicture(product_info?.advertisingURL),
  eshopUrl: `${RequestSrvData.getUrl('skuDetail')}?id=${encode(specID)}`,
  status: lastOrder ? 1 : 0,
})

function getProductList(wanted: () => boolean) {
  const { channelId, merchantId } = user()
  const fields = { channelId: isPartnerPlatform() ? PARTNER_CHANNEL : channelId, merchantId }
  return ask(EventReport.getLegalProductList(fields), {
    wanted,
    read: ({ productInfo }) => asList(productInfo).map(toProduct),
  })
}

/** The mall's pages are packaged with the app. */
const packagedAddress = (link: string) => link.replace(/^.*?durudovazudo\//, 'eshop/')

function openOuter(link: string | undefined): void {
  if (link && isFirstTap(link)) NativeBridge.tell('openBrowserWithUrl', packagedAddress(link), '商城')
}

export function legalValueAddCtrl() {
  const products = wholeList(getProductList)
  const isOpen = whileOpen()
  onEnter(products.load)
  // The mall lies over the app, where a product may have been bought.
  onUnmounted(onResume(() => isOpen() && products.refresh()))

  return {
    products,
    slides: computed(() => [0, 1, 2].map((at) => products.rows[at]?.adUrl)),
    hotline: SERVER_ENV.get('LEGAL_HOTLINE'),
    serviceAccount: SERVER_ENV.get('LEGAL_SERVICE_QQ'),
    enterDetail(link: string): void {
      baiduEvent('legal1', '选择入口进入商城')
      openOuter(link)
    },
    coverFlowClick(slide: number): void {
      baiduEvent('legal2', '点击banner进入商城')
      // There are three slides even when fewer products are listed. A slide without a row gives
      // undefined, which `openOuter` ignores.
      openOuter(products.rows[slide]?.eshopUrl)
    },
  }
}
