/*
 * Builds request documents as XML text and sends nothing itself. Both builders hand their fields
 * to one writer, which keeps their order and escapes the values; passwords go in only as digests.
 */
import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'

const MARKS: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/**
 * The id and the field names go in unescaped, so only values may hold `&` or `<`.
 */
const write = (id: string, input: Record<string, string>) =>
  `<?xml version="1.0" encoding="utf-8"?><business id="${id}"><body><input>${Object.entries(input)
    .map(([name, value]) => `<${name}>${value.replace(/[&<>]/g, (mark) => MARKS[mark]!)}</${name}>`)
    .join('')}</input></body></business>`

/**
 * Each UTF-16 unit keeps just its low byte: U+4E2D is hashed as 2D.
 */
const digest = (password: string) =>
  bytesToHex(md5(Uint8Array.from(password.split(''), (character) => character.charCodeAt(0)))).toUpperCase()

/** The documents for tax devices and tax offices. */
export const requestXml = {
  SENDMESSAGENINGBO: (sh: string) => write('SENDMESSAGE', { sh }),

  /** `type` 0 changes a password, 1 resets it by SMS code. */
  CHANGEPWDNINGBO(sh: string, type: 0 | 1, verifyCode: string, oldPwd: string, newPwd: string): string {
    // A reset ignores `oldPwd`, a change ignores `verifyCode`.
    const proof: Record<string, string> = type ? { type: '1', verifyCode } : { type: '0', oldPwd: digest(oldPwd) }
    return write('CHANGEPWD', { sh, ...proof, newPwd: digest(newPwd) })
  },
}
