import type { Subject } from './backend.ts'

/** Takes the cloud log's entries. */
export const cloudLog: Subject = () => ({ '/logstores/korvel/track': () => '' })
