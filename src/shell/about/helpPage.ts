import { phoneFeatures, SERVER_ENV } from '@/platform/configuration'
import { LocalStore } from '@/platform/LocalStore'

const ownPage = () => (phoneFeatures.intactMode ? '/vovudoru_help_doc/' : '/vovudoru_help_doc2/')

/** The address of the help pages of this edition; the simplified terminals have shorter ones. */
export const helpPage = () =>
  SERVER_ENV.get('HELP_SITE') + (LocalStore.get('appName') === 'lumaTide' ? '/lumaTide_help_doc/' : ownPage())
