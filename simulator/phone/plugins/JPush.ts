import type { Plugin } from '../phone.ts'

/** The push service, which knows the phone at once and takes every alias. It stays stopped across restarts. */
export const JPush: Plugin = ({ emit, kept }) => {
  const done = () => {}
  return {
    startJPush: done,
    setDebugMode: done,
    setStatisticsReporting: done,
    getRegistrationID: () => ({ registrationId: '1a0018970a8d4f5b2c1' }),
    setTagsWithAlias: ({ tags, alias }: { tags: string[]; alias: string }) =>
      emit('audienceSet', { tags, alias, resultCode: 0 }),
    stopPush: () => kept.setItem('native:push-stopped', '1'),
    resumePush: () => kept.removeItem('native:push-stopped'),
    setBadgeNumber: done,
    setPaymentVoiceAlertsFlag: done,
  }
}
