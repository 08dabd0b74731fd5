import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import type { UserConfig } from 'vite'
import { defineConfig } from 'vitest/config'
import { simulator } from './simulator/server.ts'
import { mall } from './tools/mall.ts'
import { missingSettings, settings } from './tools/settings.ts'

/** What the app and the mall are both built with. */
const common = () =>
  ({
    base: './',
    plugins: [vue(), settings()],
    resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
    build: {
      // Payment terminals carry web views this old.
      target: ['chrome64', 'ios12'],
      // The code lies on the phone: fetching a screen's parts ahead of time only holds up the first picture.
      modulePreload: false,
      // On a slow machine they are printed last, below the warning of `missingSettings`.
      rolldownOptions: { checks: { bundlerTimings: false } },
    },
  }) satisfies UserConfig

const app = common()

export default defineConfig({
  ...app,
  build: {
    ...app.build,
    rolldownOptions: {
      ...app.build.rolldownOptions,
      output: {
        codeSplitting: {
          groups: [
            // Without a group of its own, the entry would lose what it shares to the next one.
            { name: 'index', tags: ['$initial'] },
            // The home page would else load dozens of small files, one level of imports after the other.
            { name: 'common', minShareCount: 8 },
          ],
        },
      },
    },
  },
  plugins: [...app.plugins, mall(common), simulator(), missingSettings()],
  // The scan doesn't see the simulated phone's script, and finding this later would reload the page.
  optimizeDeps: { include: ['@vant/touch-emulator'] },
  test: {
    environment: 'happy-dom',
    include: ['tests/**/*.test.ts'],
    setupFiles: ['tests/setup.ts'],
    restoreMocks: true,
    // Screens are compiled when a test first opens them, which takes long on a busy machine.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    // A test that starts the app again registers its plugins again.
    onConsoleLog: (text) => !text.includes('Cannot register plugins twice'),
  },
})
