import type { Plugin } from '../phone.ts'

export const NativePreferences: Plugin = () => ({ customCmd: () => {} })
