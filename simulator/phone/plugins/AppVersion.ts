/*
 * Offers the app's own native actions as plugin methods, which take their arguments as an array in
 * options.arguments and answer with a text in { value }. The plain actions give text themselves.
 * The printing, paying and bluetooth ones are merged in after them, and their records are turned
 * into JSON.
 */
import { bluetooth } from '../actions/bluetooth.ts'
import { paying } from '../actions/paying.ts'
import { printing } from '../actions/printing.ts'
import type { Inside, Plugin } from '../plugin.ts'

/** The actions of the app's own native part: what each answers to its arguments. */
const actions = ({ kept, openPackagedPage }: Inside): Record<string, (...args: any[]) => string> => ({
  getUUID: () => '860000000000001',
  getAccessCoarseLocation: () => 'granted',
  writeStoragePermisson: () => 'granted',
  // Each case ends in the read: 'set' gives back the text just stored, 'delete' gives '', and any
  // other word only reads.
  setOrGetLocalstorage(what: string, key: string, text: string) {
    if (what === 'set') kept.setItem(`native:${key}`, text)
    if (what === 'delete') kept.removeItem(`native:${key}`)
    return kept.getItem(`native:${key}`) ?? ''
  },
  getMerchantPubkey: () => 'MFwwDQYJKoZIhvcNAQEBBQADSwAwSAJB',
  openBrowserWithUrl(address: string, title: string) {
    if (address.startsWith('eshop/')) openPackagedPage(address, title)
    return ''
  },
  openOuterUrl: () => '',
  openThirdApp: () => '',
  openDownLoadPage: () => '',
  callLocalPhone: () => '',
  copy: () => '',
  openTxmcc: () => '',
})

/** These answer with a record, which goes out as JSON text. */
const RECORD_ACTIONS = [printing, paying, bluetooth]

const asText = (reply: unknown) => (typeof reply === 'string' ? reply : JSON.stringify(reply))

export const AppVersion: Plugin = (inside) => {
  const answers = Object.entries<(...args: any[]) => unknown>(
    Object.assign(actions(inside), ...RECORD_ACTIONS.map((more) => more(inside))),
  )
  return Object.fromEntries(
    answers.map(([name, answer]) => [
      name,
      async (options: { arguments: unknown[] }, hear) => {
        // A caller that came through nativeCallback gets one more argument after its own, with
        // which the action can answer repeatedly: ['a'] becomes ('a', tell).
        const tell = hear ? [(reply: unknown) => hear({ value: asText(reply) })] : []
        return { value: asText(await answer(...options.arguments, ...tell)) }
      },
    ]),
  )
}
