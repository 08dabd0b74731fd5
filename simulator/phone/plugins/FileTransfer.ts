import type { Plugin } from '../plugin.ts'

const STEPS = 10

/** A download takes a second or two, so that its progress can be seen. */
export const FileTransfer: Plugin = ({ emit }) => ({
  async downloadFile({ url, path }: { url: string; path: string }) {
    for (let step = 0; step <= STEPS; step++) {
      emit('progress', { type: 'download', url, bytes: step * 2e6, contentLength: STEPS * 2e6, lengthComputable: true })
      await new Promise((resolve) => setTimeout(resolve, 150))
    }
    return { path }
  },
})
