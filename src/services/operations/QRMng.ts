import { SERVER_ENV } from '@/platform/configuration'
import { encode } from '../backend/formEncoding'
import type { RequestFields } from '../backend/reply'
import { RequestSrvData } from '../backend/RequestSrvData'
import { operation } from './operation'

/** Printed QR code cards that are bound to a store. */
export const QRMng = {
  /** Asked at an address of its own that carries nothing but the token and the card. */
  query: (code: string) =>
    RequestSrvData.get<{ data: { params?: unknown } | null }>(
      undefined,
      `${SERVER_ENV.get('HOST2') as 'http'}/api/misc/codecard/query?token=${SERVER_ENV.get('TOKEN')}&code=${encode(code)}`,
    ),
  edit: operation<{}, RequestFields<'card_code url params'>>('QR_EDIT'),
}
