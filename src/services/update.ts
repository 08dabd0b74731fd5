import { reactive } from 'vue'

/** What the home page's update tip shows. */
export const update = reactive({ showUpdateTips: 0, currentPatchVersion: '', latestPatchVersion: '' })

/** The check at start: it may offer a newer version, as often as the server allows. */
export async function checkVersion(): Promise<void> {}

/** The update from the home page's tip. */
export async function updateApplication(): Promise<void> {}
