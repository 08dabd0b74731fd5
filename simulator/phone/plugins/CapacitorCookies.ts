/*
 * Accepts the request to clear cookies and leaves them as they are.
 */
import type { Plugin } from '../plugin.ts'

export const CapacitorCookies: Plugin = () => ({ clearAllCookies: () => {} })
