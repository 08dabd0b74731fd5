// The project's own lint rules, beside those of oxlint.
import { readdirSync, readFileSync } from 'node:fs'
import { checkFloors } from './floors.mjs'
import { checkStyles } from './oldStyles.mjs'
import { checkVantStyles } from './vantStyles.mjs'

/**
 * Each check takes a path and a text and returns a list of messages. Backslashes become slashes
 * because the floors are matched against paths like `src/ui/…`.
 */
const problems = readdirSync('src', { recursive: true })
  .filter((name) => /\.(ts|vue|css)$/.test(name))
  .map((name) => `src/${name.replaceAll('\\', '/')}`)
  .flatMap((file) =>
    [checkFloors, checkStyles, checkVantStyles].flatMap((check) => check(file, readFileSync(file, 'utf8'))),
  )

for (const problem of problems) console.error(problem)
// Setting the code, instead of exiting, lets the messages be written out first.
if (problems.length) process.exitCode = 1
