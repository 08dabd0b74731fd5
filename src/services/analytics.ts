import { registerPlugin } from '@capacitor/core'
import type { Visit } from '@/ui/navigation'

/** The outside statistics service, which only the phone apps carry. */
interface MobileStatistics {
  pageStart(page: { name: string }): Promise<void>
  pageEnd(page: { name: string }): Promise<void>
  event(event: { id: string; label: string }): Promise<void>
}
const statistics = registerPlugin<MobileStatistics>('MobileStatistics')
const ignore = () => {}

/** Counts an event. */
export const baiduEvent = (id: string, label: string) => void statistics.event({ id, label }).catch(ignore)

let pageName = '首页'

/** Counts a screen that is entered. The same one twice in a row begins again without an end. */
export function countPage({ title, name }: Visit): void {
  const entered = title || name
  if (entered !== pageName) statistics.pageEnd({ name: pageName }).catch(ignore)
  pageName = entered
  statistics.pageStart({ name: entered }).catch(ignore)
}
