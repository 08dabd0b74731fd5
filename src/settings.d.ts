declare module 'virtual:settings' {
  /** What this build was given: hosts, secrets, edition and server set. */
  const settings: {
    edition: 'main' | 'pos' | 'partner'
    servers: 'release' | 'test'
    /** The payment provider's business managers: e-mail addresses by province code. */
    province_email?: Record<string, string>
    [key: string]: string | Record<string, string> | undefined
  }
  export default settings
}
