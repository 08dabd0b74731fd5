/*
 * Keeps the documents in step with the code: their examples must stand in files under
 * tests/examples, and the paths they name must exist.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'

const read = (file: string) => readFileSync(file, 'utf8')
const withoutBlanks = (code: string) => code.replace(/\s/g, '')

test('every example of ARCHITECTURE.md stands in a file that is compiled', () => {
  const files = readdirSync('tests/examples', { recursive: true, encoding: 'utf8' }).filter((name) =>
    name.includes('.'),
  )
  const compiled = withoutBlanks(files.map((name) => read(`tests/examples/${name}`)).join(''))
  const examples = [...read('ARCHITECTURE.md').matchAll(/```\w+\n([^]*?)```/g)].map(([, code]) => code!)
  // Without this line, a pattern that finds no code block would let the test pass with nothing
  // compared.
  expect(examples).not.toEqual([])
  expect(examples.filter((code) => !compiled.includes(withoutBlanks(code)))).toEqual([])
})

test('the paths that the documents name exist', () => {
  const documents = ['README.md', 'ARCHITECTURE.md', ...readdirSync('docs').map((name) => `docs/${name}`)]
  const text = documents
    .filter((name) => name.endsWith('.md'))
    .map(read)
    .join('')
  // A path such as @/ui/text becomes src/ui/text, and is then also tried as src/ui/text.ts.
  const paths = [...text.matchAll(/`((?:src|simulator|tools|tests|e2e|@)\/[\w/.-]*)`/g)].map(([, path]) =>
    path!.replace('@', 'src'),
  )
  expect(paths.filter((path) => !existsSync(path) && !existsSync(`${path}.ts`))).toEqual([])
})
