// Builds the three editions for the release tests, and the simulated phone as one script that Chromium 64 can run.
import { mkdirSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { build, runnerImport } from 'vite'

/**
 * Both modules are TypeScript, so Vite's runner loads them and hands over their exports under
 * `module`.
 */
const { module: settings } = await runnerImport('./tools/settings.ts')
const { module: builds } = await runnerImport('./e2e/release/builds.ts')
const { BUILDS, EDITIONS, ORIGIN } = builds

mkdirSync(BUILDS, { recursive: true })
process.env.NODE_ENV = 'production'
// One build at a time: the settings plugin reads `SETTINGS` from the shared environment while a
// build resolves its config.
for (const edition of EDITIONS) {
  process.env.SETTINGS = `${BUILDS}/${edition}.json`
  // `edition` stands after the spread, so it replaces the 'main' that the simulated settings
  // carry.
  writeFileSync(process.env.SETTINGS, JSON.stringify({ ...settings.simulatedSettings(ORIGIN), edition }))
  await build({ logLevel: 'error', build: { outDir: `${BUILDS}/${edition}`, emptyOutDir: true } })
}

// `configFile: false` keeps the app's own config out, so the `@` alias has to be given again here.
await build({
  configFile: false,
  logLevel: 'error',
  resolve: { alias: { '@': resolve('src') } },
  build: {
    outDir: `${BUILDS}/phone`,
    emptyOutDir: true,
    target: 'chrome64',
    lib: { entry: 'simulator/phone/install.ts', formats: ['iife'], name: 'phone', fileName: () => 'phone.js' },
  },
})
