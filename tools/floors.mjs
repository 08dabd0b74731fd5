// Which folder may import which. ARCHITECTURE.md explains the floors.
import { posix } from 'node:path'

/** From the bottom up. A folder imports only itself and those before it, types included. */
const FLOORS = [
  ['ui', 'platform'],
  ['session', 'state', 'services'],
  ['invoiceGateway', 'merchant', 'reportList', 'push', 'account', 'guards', 'homeEntries', 'homeFigures'],
  ['device', 'form', 'simkey', 'stored', 'config', 'issue', 'records', 'maintenance', 'home'].map(
    (folder) => `invoice/${folder}`,
  ),
  ['payment', 'orders', 'taxoffice', 'onboarding', 'home'],
  ['shell', 'main'],
]
const ORDER = FLOORS.flat()

/** The mall is a page of its own: it builds on floors 1 and 2, and nothing else imports it. */
const MALL = 'eshop'
const MALL_MAY_IMPORT = [...FLOORS[0], ...FLOORS[1], MALL]

const folderOf = (path) => /^src\/(invoice\/\w+|\w+)/.exec(path)?.[1]

function problem(file, target) {
  const [from, to] = [folderOf(file), folderOf(target)]
  if (!to) return 'lies outside src/'
  if (from === MALL) return MALL_MAY_IMPORT.includes(to) ? undefined : 'lies above floor 2'
  if (to === MALL) return 'belongs to the mall'
  const unlisted = [from, to].find((folder) => !ORDER.includes(folder))
  if (unlisted) return `needs a place for "${unlisted}" in tools/floors.mjs`
  return ORDER.indexOf(to) > ORDER.indexOf(from) ? `lies above "${from}"` : undefined
}

const IMPORT = /^\s*(?:import|export)\s+(?:[^'";]*?\sfrom\s+)?'([^']+)'|\bimport\(\s*'([^']+)'/gm

/** The imports of one file that break the floors. */
export function checkFloors(file, text) {
  return [...text.matchAll(IMPORT)].flatMap(([, from, lazy]) => {
    const name = from ?? lazy
    if (!/^(@\/|\.)/.test(name)) return []
    const wrong = problem(file, name[0] === '@' ? posix.join('src', name.slice(2)) : posix.join(file, '..', name))
    return wrong ? [`${file}: '${name}' ${wrong}`] : []
  })
}
