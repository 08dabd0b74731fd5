/*
 * Answers with fixed app details, and turns a request to exit into an 'exited' event.
 */
import type { Plugin } from '../plugin.ts'

export const App: Plugin = ({ emit }) => ({
  getInfo: () => ({ name: '铺易宝', id: 'demo', build: '1143', version: '5.2.0' }),
  exitApp: () => emit('exited'),
})
