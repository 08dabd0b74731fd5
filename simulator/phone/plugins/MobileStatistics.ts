/*
 * Takes the app's page and event statistics and drops them.
 */
import type { Plugin } from '../plugin.ts'

export const MobileStatistics: Plugin = () => ({ pageStart: () => {}, pageEnd: () => {}, event: () => {} })
