import type { Plugin } from '../plugin.ts'

export const Filesystem: Plugin = ({ platform }) => ({
  getUri: ({ path }: { path: string }) => ({
    uri: `file://${platform === 'IOS' ? '/var/mobile/Documents' : '/storage/emulated/0'}/${path}`,
  }),
})
