// Which folder may import which. ARCHITECTURE.md explains the floors.
import { posix } from 'node:path'

/** The first match counts. */
const FLOORS = [
  [1, ['ui/', 'platform/']],
  [2, ['services/', 'session/', 'state/']],
  [3, ['account/', 'merchant/', 'push/', 'guards/', 'homeEntries/', 'reportList/', 'invoice/gateway/']],
  [5, ['shell/', 'main']],
]
/** Every other folder holds screens. */
const SCREENS = 4
/** The mall is a page of its own: it builds on floors 1 and 2, and nothing else imports it. */
const MALL = 'eshop/'

function floorOf(path) {
  const name = path.replace(/^src\//, '').replace(/\.ts$/, '')
  const isIn = (place) => (place.endsWith('/') ? `${name}/`.startsWith(place) : name === place)
  return FLOORS.find(([, places]) => places.some(isIn))?.[0] ?? SCREENS
}

function problem(file, target) {
  if (!target.startsWith('src/')) return 'lies outside src/'
  const [inMall, toMall] = [file, target].map((path) => path.startsWith(`src/${MALL}`))
  if (toMall) return inMall ? undefined : 'belongs to the mall'
  const highest = inMall ? 2 : floorOf(file)
  return floorOf(target) > highest ? `is on floor ${floorOf(target)}, above floor ${highest}` : undefined
}

const IMPORT = /^\s*(?:import|export)\s+(?!type\b)(?:[^'";]*?\sfrom\s+)?'([^']+)'|\bimport\(\s*'([^']+)'/gm

/** The imports of one file that break the floors. `import type` is free. */
export function checkFloors(file, text) {
  return [...text.matchAll(IMPORT)].flatMap(([, from, lazy]) => {
    const name = from ?? lazy
    if (!/^(@\/|\.)/.test(name)) return []
    const wrong = problem(file, name[0] === '@' ? posix.join('src', name.slice(2)) : posix.join(file, '..', name))
    return wrong ? [`${file}: '${name}' ${wrong}`] : []
  })
}
