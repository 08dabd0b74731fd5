import type { Plugin } from '../phone.ts'

export const MobileStatistics: Plugin = () => ({ pageStart: () => {}, pageEnd: () => {}, event: () => {} })
