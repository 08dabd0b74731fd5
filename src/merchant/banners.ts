import { shallowRef } from 'vue'
import { onNewSession } from '@/session/session'
import invoice from './banners/invoice.svg'
import payment from './banners/payment.svg'
import shop from './banners/shop.svg'

/** A picture at the top of the home page; those of the back end can lead to a page. */
export interface Banner {
  image_url: string
  redirect_path?: string
  redirect_url?: string
}

/** What the home page shows until the back end sends banners of its own. */
export const bannerlistOriginal: Banner[] = [{ image_url: shop }, { image_url: payment }, { image_url: invoice }]

export const bannerlist = shallowRef(bannerlistOriginal)
onNewSession(() => (bannerlist.value = bannerlistOriginal))
