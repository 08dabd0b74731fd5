/*
 * Gives the page today's date as Chinese text and the way to the management tab.
 */
import { go } from '@/ui/navigation'

export function applyForBusinessStatusPositionCtrl() {
  const today = new Date()
  const day = `${today.getFullYear()}年${today.getMonth() + 1}月${today.getDate()}日`
  return { day, finish: () => go('tab.management') }
}
