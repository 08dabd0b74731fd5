// Runs all checks. `npm test` runs every step, `npm test unit` only the named ones.
import { spawn } from 'node:child_process'
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { findBrowser, findChromium64, installPackages } from './install.mjs'

installPackages()

const UNIT = 'node_modules/.cache/unit.json'
const BROWSER = 'node_modules/.cache/browser.json'
mkdirSync('node_modules/.cache', { recursive: true })
// Reports of an earlier run must go, or the totals at the end would count them for a step that
// wasn't run this time.
rmSync(UNIT, { force: true })
rmSync(BROWSER, { force: true })

const freePort = () =>
  new Promise((resolve) => {
    // Port 0 lets the system pick a free one. It is released before the promise resolves, so that
    // the test server can take it.
    const server = createServer().listen(0, () => {
      const { port } = server.address()
      server.close(() => resolve(port))
    })
  })

/**
 * Resolves to whether the command exited with 0, and doesn't reject for a failing one. The command
 * is split at spaces, so no argument may contain one.
 */
function run(command, env = {}) {
  return new Promise((resolve) => {
    const began = Date.now()
    const [program, ...args] = (command.startsWith('node ') ? command : `npx ${command}`).split(' ')
    const child = spawn(program, args, {
      env: { ...process.env, ...env },
      shell: process.platform === 'win32',
    })
    // Output is collected and printed in one go at the end, because steps run side by side and
    // their lines would mix.
    let output = ''
    child.stdout.on('data', (text) => (output += text))
    child.stderr.on('data', (text) => (output += text))
    child.on('close', (code) => {
      const seconds = ((Date.now() - began) / 1000).toFixed(0)
      console.log(`\n${code === 0 ? '✓' : '✗'} ${command} (${seconds} s)`)
      // A passing command stays silent except for the test runners, whose summaries are worth
      // seeing either way.
      if (code !== 0 || /vitest|playwright/.test(command)) console.log(output.trimEnd())
      resolve(code === 0)
    })
  })
}

const steps = {
  // The second type check runs only if the first passes; the three linters below all run, so one
  // call shows the faults of each.
  types: async () => (await run('vue-tsc')) && (await run('vue-tsc -p tsconfig.tools.json')),
  lint: async () => (await Promise.all([run('oxlint'), run('knip'), run('node tools/lint.mjs')])).every(Boolean),
  format: () => run('oxfmt --check'),
  unit: () => run(`vitest run --reporter=default --reporter=json --outputFile.json=${UNIT}`),
  browser: async () => {
    // The browser tests need the built editions, so a failed build ends the step here.
    if (!(await run('node tools/editions.mjs'))) return false
    const [CHROMIUM, DEV_PORT, RELEASE_PORT] = await Promise.all([findBrowser(), freePort(), freePort()])
    // `findChromium64` gives undefined except on Linux x64; the terminal tests then use the
    // ordinary browser.
    const env = {
      CHROMIUM,
      TERMINAL_BROWSER: findChromium64() ?? CHROMIUM,
      DEV_PORT,
      RELEASE_PORT,
      PLAYWRIGHT_JSON_OUTPUT_NAME: BROWSER,
    }
    return run('playwright test --reporter=list,json', env)
  },
}

const wanted = process.argv.slice(2)
/**
 * No names means every step. The order is that of `steps`, whatever the order on the command line.
 */
const chosen = Object.keys(steps).filter((name) => !wanted.length || wanted.includes(name))
/**
 * An error, such as no browser being found, becomes a plain false, so the other steps still finish
 * and the totals are printed.
 */
const attempt = (name) =>
  steps[name]().catch((error) => {
    console.error(`\n✗ ${name}: ${error.message}`)
    return false
  })
// The browser tests run alone, after the other steps.
const early = await Promise.all(chosen.filter((name) => name !== 'browser').map(attempt))
const results = [...early, ...(chosen.includes('browser') ? [await attempt('browser')] : [])]

/** The browser tests that passed only at their retry. */
const retried = ({ specs = [], suites = [] }) => [
  ...specs
    .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
    .map(({ file, title }) => `Needed its retry: ${file}: ${title}`),
  ...suites.flatMap(retried),
]

/**
 * A step that was skipped or broke off early may leave no report; its counts then fall back to 0.
 */
const read = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined)
const unit = read(UNIT)
const report = read(BROWSER)
const browser = report?.stats
/**
 * Flaky tests passed in the end, so they count: 300 unit tests, 40 expected and 2 flaky make 342.
 */
const passed = (unit?.numPassedTests ?? 0) + (browser?.expected ?? 0) + (browser?.flaky ?? 0)
const failed = (unit?.numFailedTests ?? 0) + (browser?.unexpected ?? 0)
console.log(['', ...retried(report ?? {}), `${passed} passed, ${failed} failed`].join('\n'))
// Goes by the steps, not by `failed`: a type or lint error adds nothing to that number.
if (results.includes(false)) process.exitCode = 1
