import type { IssueJob, IssueReply } from './issueJob'

/** An issue request that went out, and whose result the user hasn't seen. */
export interface Sending {
  /** Unknown when a request without one got no reply. */
  serial?: string
  /** There once the back end has accepted the request. */
  reply?: IssueReply
  buyer: string
  total: string
  visit?: object
}

// Kept beside the form or record, because whatever is in them is sent. Serial numbers are unique across accounts.
const byForm = new WeakMap<object, Sending | undefined>()
const bySerial = new Map<string, Sending | undefined>()

export const lastSending = ({ subject }: IssueJob) =>
  typeof subject === 'string' ? bySerial.get(subject) : byForm.get(subject)

export function rememberSending({ subject }: IssueJob, sending: Sending | undefined): void {
  if (typeof subject === 'string') bySerial.set(subject, sending)
  else byForm.set(subject, sending)
}

export const forgetSending = (job: IssueJob) => rememberSending(job, undefined)
