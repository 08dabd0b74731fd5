/** Fetches the lists from which the report filters are built. */
export function initConstans(): void {}
