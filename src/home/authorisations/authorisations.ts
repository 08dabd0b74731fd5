/*
 * Fetches a merchant's authorisations and changes their status. Listed records are first filtered
 * by status, then turned into the records that the screens show.
 */
import { SERVER_ENV } from '@/platform/configuration'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { OpenplatFactory } from '@/services/operations/OpenplatFactory'
import type { ListedAuth } from '@/services/replies/merchant'
import { getMerchantId } from '@/session/user'
import { showToast } from '@/ui/popups'

export const GRANT = 1
/** Refuses a request, or revokes what was granted. */
export const REFUSE = 2
export type AuthStatus = typeof GRANT | typeof REFUSE

export const businessAppId = () => SERVER_ENV.get('BizAppId')
/**
 * The comparison is strict: a status sent as the string "1" wouldn't count as granted.
 */
export const isGranted = ({ authStatus }: Pick<ListedAuth, 'authStatus'>) => authStatus === GRANT

const ASSISTED_INVOICING = '业务员可通过澈岭服务通APP登录您的商户账号，协助您开具发票。'

/**
 * The start is derived from the end of validity by taking one from its leading four-digit year:
 * "2025-06-30" gives "2024-06-30". A missing end gives an empty start. Only the assisted invoicing
 * application gets a description.
 */
const toRecord = ({ open_plat_application, application, ...listed }: ListedAuth) => ({
  ...listed,
  appName: (open_plat_application ?? application)?.appName,
  startTime: String(listed.validation ?? '').replace(/^\d{4}/, (year) => String(Number(year) - 1)),
  desc: listed.appId === businessAppId() ? ASSISTED_INVOICING : undefined,
})

export type AuthRecord = ReturnType<typeof toRecord>

/** Each reply may hold records of the other list. */
export const fetchAuthorisations = (granted: boolean, wanted: () => boolean) =>
  ask(OpenplatFactory[granted ? 'getAuthList' : 'getUnAuthList']({ merchantId: getMerchantId() }), {
    wanted,
    read: ({ result }) =>
      asList(result)
        .filter((listed) => isGranted(listed) === granted)
        .map(toRecord),
  })

/** Resolves with whether the back end accepted it. */
export async function updateStatusAuth(appId: string | undefined, status: AuthStatus, { loading = true } = {}) {
  // The request goes by merchant and application, not by a record's id. Refused and lost requests
  // both resolve with false.
  const request = OpenplatFactory.updateStatusAuth({ merchantId: getMerchantId(), appId, status })
  return (await ask(request, { loading })).outcome === 'done'
}

export const showGrantedToast = () => showToast('授权成功', 'middle')
