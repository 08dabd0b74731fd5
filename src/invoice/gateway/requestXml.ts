import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }
const element = (name: string, value = '') => `<${name}>${value.replace(/[&<>]/g, (sign) => ESCAPES[sign]!)}</${name}>`
const document = (id: string, ...elements: string[]) =>
  `<?xml version="1.0" encoding="utf-8"?><business id="${id}"><body><input>${elements.join('')}</input></body></business>`

/** Each character counts as one byte. */
const digest = (password = '') =>
  bytesToHex(md5(Uint8Array.from(password, (sign) => sign.charCodeAt(0) & 255))).toUpperCase()

export const SENDMESSAGE = ({ sh }: { sh: string }) => document('SENDMESSAGE', element('sh', sh))

interface PasswordChange {
  /** 0 a change, 1 a reset by SMS code. */
  type: 0 | 1
  sh: string
  verifyCode?: string
  oldPassword?: string
  newPassword?: string
}

export const CHANGEPWD = ({ type, sh, verifyCode, oldPassword, newPassword }: PasswordChange) =>
  document(
    'CHANGEPWD',
    element('sh', sh),
    element('type', String(type)),
    type ? element('verifyCode', verifyCode) : element('oldPwd', digest(oldPassword)),
    element('newPwd', digest(newPassword)),
  )
