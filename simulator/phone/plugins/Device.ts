/*
 * Describes the phone by its platform and model. Any platform but 'IOS' gets the Android details,
 * so 'HTML' does too.
 */
import type { Plugin } from '../plugin.ts'

export const Device: Plugin = ({ platform, model }) => ({
  getInfo: () => ({
    model,
    platform: platform === 'IOS' ? 'ios' : 'android',
    operatingSystem: platform === 'IOS' ? 'ios' : 'android',
    osVersion: platform === 'IOS' ? '17.2' : '9',
    manufacturer: platform === 'IOS' ? 'Apple' : 'Xiaomi',
    isVirtual: true,
    webViewVersion: '74.0',
  }),
})
