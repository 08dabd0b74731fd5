import { onScopeDispose } from 'vue'

const listeners = new Set<() => void>()

/** Reloads the open tab of the message centre, at once or when the user returns to it. */
export const doRefreshMsg = () => listeners.forEach((refresh) => refresh())

/** For the message centre's controller: runs `refresh` at each `doRefreshMsg` while the screen exists. */
export function onRefreshMsg(refresh: () => void): void {
  listeners.add(refresh)
  onScopeDispose(() => listeners.delete(refresh))
}
