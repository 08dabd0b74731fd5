import { Capacitor, CapacitorCookies } from '@capacitor/core'
import { hasNativeSide } from '@/platform/native'
import { inOwnScreen } from '@/platform/ownScreens'
import { compactDate, formatDateTime } from '@/ui/dates'
import { askDate } from '@/ui/dates/askDate'
import { showAlert, showNotice } from '@/ui/popups'
import { delay } from '@/ui/waiting'
import { encodeAddress } from './backend/formEncoding'
import { send } from './backend/http'
import type { Fields, ServerReply } from './backend/reply'
import { isFirstTap, isWebAddress, openInApp } from './openAddress'

const DEVICE_KINDS: Record<string, string> = { '': '1', '0': '1', '1': '2' }

const currentPosition = () =>
  new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { timeout: 10_000, enableHighAccuracy: true }),
  )

const CLEARING_MS = 1000

/** Clears the web view's cookies, so that the page doesn't open with the login of another store or merchant. */
async function openWithoutCookies(address: string): Promise<void> {
  if (hasNativeSide()) await Promise.race([CapacitorCookies.clearAllCookies().catch(() => {}), delay(CLEARING_MS)])
  openInApp(address)
}

/** General helpers for screens. */
export const CommonTools = {
  /** Server texts come with line breaks of their own. */
  showPopup: (text: string) => void showNotice(String(text ?? '').replace(/<br *\/?>/gi, '\n')),

  /** yyyy-MM-dd HH:mm:ss */
  getNowFormatDate: () => formatDateTime(new Date()),
  /** yyyyMMdd, and behind it hour, minute and second without leading zeros. */
  getNowFormatDate1(): string {
    const now = new Date()
    return [compactDate(now), now.getHours(), now.getMinutes(), now.getSeconds()].join('')
  },
  /** yyyyMMdd. A text is taken as formatted already. */
  formatDate: (date: Date | string) => (date instanceof Date ? compactDate(date) : date),

  showDatePicker: askDate,

  /** Where the phone is, or nothing after telling the user why not. */
  async location(): Promise<{ latitude: number; longitude: number } | undefined> {
    try {
      // The phone may ask for the permission.
      const { coords } = await inOwnScreen(currentPosition)
      return { latitude: coords.latitude, longitude: coords.longitude }
    } catch (error) {
      const { code, message } = error as GeolocationPositionError
      const advice = code ? '获取位置信息失败,请打开GPS开关并且授权位置服务' : '系统异常,详情请联系研发部门'
      void showAlert(`${advice}(${JSON.stringify({ code, message })})`)
      return undefined
    }
  },

  /** Sends a picture, given as a data URL or as a file's address, and gives the reply. Tells the user of a failure and rejects. */
  async uploadImage(picture: string, address: string, fields: Fields = {}): Promise<ServerReply<Fields>> {
    try {
      const file = await fetch(Capacitor.convertFileSrc(picture))
      if (!file.ok) throw new Error(`No picture: ${file.status}`)
      const name = `bd_assis_fb_${Math.floor(Date.now() / 1000)}000.jpg`
      const form = new FormData()
      for (const [field, value] of Object.entries(fields)) form.append(field, String(value ?? ''))
      form.append('file', new File([await file.blob()], name, { type: 'image/jpg' }))
      return (await send(encodeAddress(address), {
        method: 'POST',
        body: form,
        timeoutMs: 120_000,
      })) as ServerReply<Fields>
    } catch (error) {
      void showAlert('上传失败,请稍候重试')
      throw error
    }
  },

  /** Opens a web page inside the app, half a second later and without the cookies of earlier pages. */
  openOuterURL(url: string): void {
    const address = encodeAddress(String(url))
    if (isWebAddress(address) && isFirstTap(address)) setTimeout(() => void openWithoutCookies(address), 500)
  },

  /** What stays of a typed amount: nothing when it is no number or has more than two decimals. */
  checkNumInput: (text: string) => (Number.isNaN(Number(text)) || (text.split('.')[1] ?? '').length > 2 ? '' : text),

  /** The device's kind as tax documents name it. */
  changeSblx: (sblx: string | number | undefined) => DEVICE_KINDS[String(sblx)],

  /** The length as the tax system counts it: 2 for Chinese characters and "^". */
  gblen: (text: string | null | undefined) => (text ?? '').replace(/[\u0080-\uFFFF^]/g, '**').length,

  /** AES-128, ECB, PKCS#7, as Base64. The key has 16 bytes. */
  async aesEncrypt(text: string, key: Uint8Array): Promise<string> {
    const { ecb } = await import('@noble/ciphers/aes.js')
    const bytes = ecb(key).encrypt(new TextEncoder().encode(text))
    return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''))
  },
  async aesDecrypt(text: string, key: Uint8Array): Promise<string> {
    const { ecb } = await import('@noble/ciphers/aes.js')
    const bytes = Uint8Array.from(atob(text), (character) => character.charCodeAt(0))
    return new TextDecoder().decode(ecb(key).decrypt(bytes))
  },
}
