/** 0 sign-in and merchant, 1 payments and push, 2 invoices, 3 orders. */
export type LogService = 0 | 1 | 2 | 3
/** 1 trace, 3 information, 4 expected failure, 5 error, 6 account locked; invoice failures come as text. */
export type LogLevel = 1 | 3 | 4 | 5 | 6 | '4' | '5'

export interface LogInfo {
  title: string
  description: string
  /** Where and on what it happened; its first member is `sceneEntry`. */
  refer: Record<string, unknown>
}

/** Sends events and failures to the cloud log. Nobody waits for it, and it never fails its caller. */
export const AliLogSrv = {
  async init(_store: string | undefined): Promise<void> {},
  async logger(_service: LogService, _level: LogLevel, _info: LogInfo): Promise<void> {},
}
