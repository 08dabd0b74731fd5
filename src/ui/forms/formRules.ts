import { showAlert } from '../popups'

/** What must hold, and the message when it doesn't. */
export type Rule = [holds: unknown, otherwise: string]

/** Checks the rules in their order and shows the first that fails. The alert's title may stand before them. */
export function passes(...given: Rule[] | [title: string, ...Rule[]]): boolean {
  const title = typeof given[0] === 'string' ? given[0] : undefined
  const failed = (given as (Rule | string)[]).find((rule) => typeof rule !== 'string' && !rule[0])
  if (failed) void showAlert(failed[1], { title })
  return !failed
}
