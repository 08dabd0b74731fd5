import type { Subject } from './subject.ts'

/** Takes the cloud log's entries. */
export const cloudLog: Subject = () => ({ '/logstores/korvel/track': () => '' })
