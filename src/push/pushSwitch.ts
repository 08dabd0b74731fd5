import type { Code } from '@/account/user'

/** Turns push on for the signed-in user, the partner mall's sign-on included. */
export async function jpushResume(_merchantId: Code): Promise<void> {}

/** Starts push with the alias and tags that are stored, and listens to it from then on. */
export function startPush(): void {}
