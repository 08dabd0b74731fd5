interface Sent {
  code: string
  token: string
  /** The account that the code is for, which need not be the phone's own. */
  account: string
}

/** Codes that went out by SMS, each for one phone and one purpose, and good for one use. */
export function smsCodes(tell: (note: string) => void) {
  const waiting = new Map<string, Sent>()
  let count = 0

  return {
    send(purpose: string, phone: string, account = phone) {
      count++
      // Real codes begin with a zero now and then. These always do, so that nobody reads them as numbers.
      const code = `0${10_000 + ((count * 7919) % 90_000)}`
      const token = `sms-${purpose}-${count}`
      waiting.set(purpose + phone, { code, token, account })
      tell(`发往 ${phone}：验证码 ${code}，10 分钟内有效`)
      return { code: 0, des: '验证码已发送，请注意查收', append: { token } }
    },
    /** Gives what was sent when the code is right, and the token with it where the back end asks for one. */
    take(purpose: string, phone: string, code: unknown, token?: unknown): Sent | undefined {
      const sent = waiting.get(purpose + phone)
      if (!sent || sent.code !== code || (token !== undefined && sent.token !== token)) return undefined
      waiting.delete(purpose + phone)
      return sent
    },
  }
}
