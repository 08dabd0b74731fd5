import { shallowRef } from 'vue'
import type { Banner } from '@/services/replies/merchant'
import { onNewSession } from '@/session/session'
import invoice from './banners/invoice.svg'
import payment from './banners/payment.svg'
import shop from './banners/shop.svg'

/** What the home page shows until the back end sends banners of its own. */
export const bannerlistOriginal: Banner[] = [{ image_url: shop }, { image_url: payment }, { image_url: invoice }]

export const bannerlist = shallowRef(bannerlistOriginal)
onNewSession(() => (bannerlist.value = bannerlistOriginal))
