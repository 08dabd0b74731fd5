/** Where `tools/editions.mjs` puts the builds. */
export const BUILDS = 'node_modules/.cache/editions'

export const EDITIONS = ['main', 'pos', 'partner'] as const
export type Edition = (typeof EDITIONS)[number]

/** Every host of these builds. Each test's server replaces it with its own address. */
export const ORIGIN = 'http://backend.invalid'
