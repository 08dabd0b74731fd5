// Passwords, codes sent by SMS, tokens, keys and numbers of identity documents, as forms and documents name them.
const WORDS = String.raw`passw(?:or)?d|pwd|psw|psd|token|captcha|ver[fi]\w*code|smscode|secret|aeskey|id_?card|zjhm|sfzj?h`
const NAME = String.raw`(?:\w*(?:${WORDS})\w*|key|bspkl|idCode|legalPersonID)`

// A text within JSON ends at the quote that has as many backslashes as its first; JSON inside it has more of them.
const END = String.raw`(?:\2\2\\\\)*\2"`
const TEXT = String.raw`\2"(?:\\*[^"\\]|(?!${END})\\*")*(?:${END})?`

const MEMBER = new RegExp(String.raw`((\\*)"${NAME}\2"\s*:\s*)(?:${TEXT}|\{[^}]*\}|\[[^\]]*\]|[^\s,}\]]+)`, 'gi')
const ELEMENT = new RegExp(String.raw`(<(?:\w+:)?${NAME}(?:\s[^>]*)?>)(?:<!\[CDATA\[[\s\S]*?(?:\]\]>|$)|[^<]*)`, 'gi')
const PAIR = new RegExp(String.raw`(\b${NAME}\s*[=:]\s*)(?:\\*"[^"]*"|'[^']*'|[^\s&,;"'<>{}]+)`, 'gi')
const IDENTITY_NUMBER =
  /\b(?:1[1-5]|2[1-3]|3[1-7]|4[1-6]|5[0-4]|6[1-5]|71|8[1-3])\d{4}(?:19|20)\d\d(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}[\dX]\b/gi

const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/** Tells an identity number from an invoice's serial number of the same shape. */
const hasCheckDigit = (number: string) =>
  '10X98765432'[WEIGHTS.reduce((sum, weight, at) => sum + weight * Number(number[at]), 0) % 11] ===
  number.slice(17).toUpperCase()

/** Masks what must never be logged, whether the text is JSON, XML, an address or holds pieces of them. */
export const withoutSecrets = (text: string) =>
  text
    .replace(ELEMENT, '$1***')
    .replace(MEMBER, '$1$2"***$2"')
    .replace(PAIR, '$1***')
    .replace(IDENTITY_NUMBER, (number) => (hasCheckDigit(number) ? '***' : number))
