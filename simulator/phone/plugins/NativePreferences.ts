/*
 * Accepts a custom command and does nothing with it.
 */
import type { Plugin } from '../plugin.ts'

export const NativePreferences: Plugin = () => ({ customCmd: () => {} })
