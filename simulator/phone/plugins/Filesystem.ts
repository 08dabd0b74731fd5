import type { Plugin } from '../phone.ts'

export const Filesystem: Plugin = ({ platform }) => ({
  getUri: ({ path }: { path: string }) => ({
    uri: `file://${platform === 'IOS' ? '/var/mobile/Documents' : '/storage/emulated/0'}/${path}`,
  }),
})
