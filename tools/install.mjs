// What a fresh clone lacks is fetched here; nothing but Node is needed.
import { execFileSync, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const packagesIn = (lock) => (existsSync(lock) ? JSON.parse(readFileSync(lock, 'utf8')).packages : {})

export function installPackages() {
  const installed = packagesIn('node_modules/.package-lock.json')
  const missing = Object.entries(packagesIn('package-lock.json')).some(
    ([path, { version, optional }]) => path && !optional && installed[path]?.version !== version,
  )
  if (!missing) return
  console.log('Installing the packages …')
  execFileSync('npm', ['ci', '--no-audit', '--no-fund'], { stdio: 'inherit', shell: process.platform === 'win32' })
}

const onPath = (name) => {
  const found = spawnSync(process.platform === 'win32' ? 'where' : 'which', [name], { encoding: 'utf8' })
  return found.status === 0 ? found.stdout.split('\n')[0].trim() : undefined
}

const run = (command, ...args) => spawnSync(command, args, { stdio: 'inherit' }).status === 0

/** The browser for the tests: the machine's own, or else one that is fetched. */
export async function findBrowser() {
  const own = () => process.env.CHROMIUM ?? ['chromium', 'chromium-browser', 'google-chrome'].map(onPath).find(Boolean)
  if (own()) return own()
  const { chromium } = await import('@playwright/test')
  if (existsSync(chromium.executablePath())) return chromium.executablePath()

  console.log('No browser found, fetching one …')
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    if (run('apt-get', 'update') && run('apt-get', 'install', '-y', 'chromium') && own()) return own()
  } else if (run('npx', 'playwright', 'install', 'chromium')) {
    return chromium.executablePath()
  }
  throw new Error(
    'The browser tests need Chromium, and it could not be fetched. Install it, or name one: CHROMIUM=/path/to/it npm test',
  )
}
