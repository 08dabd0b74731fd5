/*
 * Plays the push plugin's settings side. Permission and badge live in memory and start anew with
 * each phone, while the stopped flag and the voice flag are in kept storage. deliver in
 * JPushMessages.ts reads the same stopped flag, so stopPush takes effect from the next push on.
 */
import type { Plugin } from '../plugin.ts'

/** The push service. It registers the phone at once, accepts every alias, and stays stopped across restarts. */
export const JPush: Plugin = ({ emit, kept }) => {
  let badge = 3
  let permission = 'prompt'
  const done = () => {}
  return {
    checkPermissions: () => ({ permission }),
    /** Without anything to ask, the plugin never answers. */
    requestPermissions: () =>
      permission === 'granted' ? new Promise(() => {}) : { permission: (permission = 'granted') },
    startJPush: done,
    setDebugMode: done,
    setStatisticsReporting: done,
    getRegistrationID: () => ({ registrationId: '1a0018970a8d4f5b2c1' }),
    setTagsWithAlias: ({ tags, alias }: { tags: string[]; alias: string }) =>
      emit('audienceSet', { tags, alias, resultCode: 0 }),
    setTags: done,
    setAlias: done,
    stopPush: () => kept.setItem('native:push-stopped', '1'),
    resumePush: () => kept.removeItem('native:push-stopped'),
    isPushStopped: () => ({ stopped: kept.getItem('native:push-stopped') === '1' }),
    getBadgeNumber: () => ({ badge: String(badge) }),
    setBadgeNumber: (given: { badge: number }) => void (badge = given.badge),
    setPaymentVoiceAlertsFlag: ({ flag }: { flag: 0 | 1 }) => kept.setItem('native:voice-alerts', String(flag)),
    // Voice alerts count as on until they are switched off: a missing value gives 1, and only a
    // stored '0' gives 0.
    getPaymentVoiceAlertsFlag: () => ({ flag: kept.getItem('native:voice-alerts') === '0' ? 0 : 1 }),
  }
}
