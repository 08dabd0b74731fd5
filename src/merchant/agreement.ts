/** Shows the service agreement of this edition. */
export function showServiceContract(): void {}
