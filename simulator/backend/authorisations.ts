/*
 * Keeps, for each merchant, the requests of other apps for access, and lets the merchant grant or
 * withdraw it. Both lists and both update addresses work on the same stored objects, so a change
 * of status moves a request from one list to the other. The state lives as long as the subject
 * does.
 */
import { madeUpSecret } from '../../tools/settings.ts'
import type { Fields } from './fields.ts'
import type { Subject } from './subject.ts'
import { minutesAgo, written } from './taxDevice/dates.ts'

const DAY = 24 * 60

/**
 * Counts the year from the day of the grant: one made 40 days ago has about 325 days left.
 */
function aYearFrom(daysAgo: number): string {
  const date = new Date(Date.now() - daysAgo * 86_400_000)
  date.setFullYear(date.getFullYear() + 1)
  return written(date)
}

/**
 * A function, so that each merchant gets objects of their own. With a shared array, an update for
 * one merchant would show up for all.
 */
const firstRequests = (): Fields[] => [
  { id: 1, appId: madeUpSecret('BizAppId'), appName: '澈岭服务通', authStatus: 0, create_at: minutesAgo(DAY) },
  { id: 2, appId: 'credit-app', appName: '小微征信', authStatus: 0, create_at: minutesAgo(2 * DAY) },
  {
    id: 3,
    appId: 'books-app',
    appName: '账无忧代账',
    authStatus: 1,
    create_at: minutesAgo(40 * DAY),
    validation: aYearFrom(40),
  },
]

/** What other apps have asked of each merchant, and what was granted. */
export const authorisations: Subject = () => {
  const requests: Record<string, Fields[]> = {}
  const of = (merchantId: string) => (requests[merchantId] ??= firstRequests())

  // Any status but 1 counts as not granted. The app's name moves into a nested object whose key
  // differs between the two addresses.
  const listed = (isGranted: boolean, app: string) => (fields: Fields) => ({
    code: 0,
    result: of(fields.merchantId)
      .filter(({ authStatus }) => (authStatus === 1) === isGranted)
      .map(({ appName, ...request }) => ({ ...request, [app]: { appName } })),
  })

  function update({ merchantId, appId, status }: Fields) {
    const request = of(merchantId).find((it) => it.appId === appId)
    if (!request) return { code: 1, des: '没有这个应用的授权请求' }
    // The status is expected as text. Granting sets a new expiry date, and any other status clears
    // the old one.
    Object.assign(request, { authStatus: Number(status), validation: status === '1' ? aYearFrom(0) : undefined })
    return { code: 0 }
  }

  return {
    '/api/openplat/getMerchantAuth': listed(true, 'open_plat_application'),
    '/api/merchant/getMerchantUnAuth': listed(false, 'application'),
    '/api/openplat/updateAuthStatus': update,
    '/api/merchant/updateAuthStatus': update,
  }
}
