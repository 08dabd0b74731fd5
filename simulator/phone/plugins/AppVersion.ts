import type { Inside, Plugin } from '../phone.ts'

/** The actions of the app's own native part: what each answers to its arguments. */
const actions = ({ kept }: Inside): Record<string, (...args: any[]) => string> => ({
  getUUID: () => '860000000000001',
  getAccessCoarseLocation: () => 'granted',
  writeStoragePermisson: () => 'granted',
  setOrGetLocalstorage(what: string, key: string, text: string) {
    if (what === 'set') kept.setItem(`native:${key}`, text)
    if (what === 'delete') kept.removeItem(`native:${key}`)
    return kept.getItem(`native:${key}`) ?? ''
  },
  getMerchantPubkey: () => 'MFwwDQYJKoZIhvcNAQEBBQADSwAwSAJB',
  openBrowserWithUrl: () => '',
  openOuterUrl: () => '',
  openThirdApp: () => '',
  openDownLoadPage: () => '',
  callLocalPhone: () => '',
  copy: () => '',
  openTxmcc: () => '',
  bluetoothHasConnect: () => JSON.stringify({ code: '0', result: [{ name: 'PT-210' }] }),
})

export const AppVersion: Plugin = (inside) => {
  const answers = Object.entries(actions(inside))
  return Object.fromEntries(
    answers.map(([name, answer]) => [
      name,
      (options: { arguments: unknown[] }) => ({ value: answer(...options.arguments) }),
    ]),
  )
}
