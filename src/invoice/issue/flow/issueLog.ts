/*
 * Writes the failed steps of issuing one invoice to the cloud log, with the scene, titles and
 * levels taken from the screen's rules; no entry is waited for.
 */
import { AliLogSrv, type LogLevel } from '@/services/AliLogSrv'
import type { Failure } from '@/services/ask'
import type { IssueRules } from './issueJob'

const NO_NETWORK = '网络请求失败'

/** The cloud-log entries of one invoice. */
export function issueLog({ log }: IssueRules, serial: unknown) {
  const refer = { sceneEntry: log.scene, ...(log.withSerial && { fpqqlsh: serial }) }
  const write = (description: string, level: LogLevel, title = log.title) =>
    void AliLogSrv.logger(2, level, { title, description, refer })

  return {
    failedStatus: (description: string) => write(description, log.level(description)),
    refusedApproval: () => write(String(serial), 5, log.approvalTitle),
    failedRequest(failure: Failure, description?: string): void {
      // A lost request bypasses `skips` and has level 5. For a refusal the level follows the
      // reason, even where `description` replaces the text.
      if (failure.outcome === 'lost') write(NO_NETWORK, 5)
      else if (!log.skips?.(failure)) write(description ?? failure.reason, log.level(failure.reason))
    },
  }
}
