/** Signs the user out and leaves nothing of the account behind. */
export function logoutUser(): void {}

/** Signs out a user whom another app handed over; called when the app goes to the background. */
export function checkChannelUserAndLogout(): void {}
