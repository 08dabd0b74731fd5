declare module 'virtual:settings' {
  /** What this build was given: hosts, secrets, edition and server set. */
  const settings: {
    edition: 'main' | 'pos' | 'partner'
    servers: 'release' | 'test'
    [key: string]: string | undefined
  }
  export default settings
}
