import { shallowRef } from 'vue'
import { passes } from '@/ui/forms/formRules'

/** What must hold, the message when it doesn't, and the field to correct: the first of these that the page shows. */
export type Check = [holds: boolean, otherwise: string, ...ids: string[]]

export const mustBeFilled = (title: string) => `${title}字段为必填,不能为空!`

/** For a form's controller: `check` shows the first check that fails, and `faulty` then names its field. */
export function useChecks() {
  const faulty = shallowRef<string[]>([])
  function check(checks: Check[]): boolean {
    const [holds = true, otherwise = '', ...ids] = checks.find(([holds]) => !holds) ?? []
    faulty.value = ids
    return passes([holds, otherwise])
  }
  return { faulty, check }
}
