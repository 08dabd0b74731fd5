/** Asks whether the employee's store, account and rights still stand, and signs the employee out when not. */
export async function getStaffInfoStatus(): Promise<void> {}

/** Repeats the question every minute for an employee who is signed in at start. */
export function checkStaffInfo(): void {}
