import { defineConfig } from '@playwright/test'
import { BUILDS } from './e2e/release/builds.ts'

const dev = process.env.DEV_PORT ?? '5198'
const release = process.env.RELEASE_PORT ?? '5199'
// The simulated back end runs in the dev server or in a test, and must have the same "today" as the browser.
const timezoneId = (process.env.TZ = 'Asia/Shanghai')

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'node_modules/.cache/browser',
  fullyParallel: true,
  workers: 4,
  // A test that needs its retry is listed as flaky.
  retries: process.env.CI ? 1 : 0,
  timeout: 60_000,
  use: {
    baseURL: `http://localhost:${dev}/index.html`,
    viewport: { width: 375, height: 700 },
    actionTimeout: 30_000,
    hasTouch: true,
    locale: 'zh-CN',
    timezoneId,
    launchOptions: { executablePath: process.env.CHROMIUM || undefined },
  },
  webServer: [
    { command: 'node tools/start.mjs', env: { PORT: dev, TZ: timezoneId }, port: Number(dev) },
    { command: `npx vite preview --outDir ${BUILDS}/main --strictPort --port ${release}`, port: Number(release) },
  ],
})
