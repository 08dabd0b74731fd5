/** A mobile number from 13x to 19x, with nothing in front. */
export const MOBILE_NUMBER = /^1[3-9]\d{9}$/

/** A mainland mobile number, with or without 0 or 86 in front. */
export const regExpPhone = /^(0|86)?1[0-9]{2}[0-9]{8}$/

/** The same where the prefix of a cheaper long-distance call may stand in front as well. */
export const regExpDialledPhone = /^(0|86|17951)?1[0-9]{2}[0-9]{8}$/

/** A merchant's password: 6 to 30 characters with a letter and a digit among them. */
export const checkPsw = (password: string | undefined) =>
  !!password && password.length >= 6 && password.length <= 30 && /[A-Za-z]/.test(password) && /[0-9]/.test(password)

/** An employee's password: 6 to 20 letters, digits or underscores. */
export const checkEmployeePsw = (password: string | undefined) => !!password && /^[A-Za-z0-9_]{6,20}$/.test(password)
