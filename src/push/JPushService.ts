/** Turns push off for this phone. */
export function jpushStop(): void {}
