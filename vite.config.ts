import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { simulator } from './simulator/server.ts'
import { settings } from './tools/settings.ts'

export default defineConfig({
  base: './',
  plugins: [vue(), settings(), simulator()],
  resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
  build: {
    // Payment terminals carry web views this old.
    target: ['chrome64', 'ios12'],
    modulePreload: { polyfill: false },
  },
  test: {
    environment: 'happy-dom',
    include: ['tests/**/*.test.ts'],
    setupFiles: ['tests/setup.ts'],
    restoreMocks: true,
    // A file's first start of the app takes seconds on a busy machine.
    testTimeout: 30_000,
    hookTimeout: 30_000,
    // A test that starts the app again registers its plugins again.
    onConsoleLog: (text) => !text.includes('Cannot register plugins twice'),
  },
})
