/*
 * Builds a file URI from a folder's name and a path, without looking whether the file exists.
 */
import type { Plugin } from '../plugin.ts'

const FOLDERS = { DOCUMENTS: '/var/mobile/Documents', CACHE: '/data/user/0/app.merchant/cache' }

export const Filesystem: Plugin = () => ({
  getUri: ({ directory, path }: { directory: keyof typeof FOLDERS; path: string }) => ({
    uri: `file://${FOLDERS[directory]}/${path}`,
  }),
})
