import type { Right } from './user'

/** Opens the login dialog with an empty form. */
export function userLogin(): void {}

/** Runs the action when somebody is signed in; otherwise opens the login dialog, if asked to, and drops the action. */
export function checklogin(_showLogin: boolean, _action?: () => void): void {}

/** Runs the action when the account holds the right, and says so when it doesn't. */
export function checkEmployeeJurisdiction(_right: Right, _action: () => void): void {}
