// Vant components whose styles are missing in `vant.css`. Nothing else tells: such a component works, but looks broken.
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'

const VANT = 'node_modules/vant/es'
const SHEET = 'src/ui/vant.css'

/** The style sheets of each export, with those of the components inside it. `showToast` needs the same as `Toast`. */
const sheetsOf = new Map(
  readdirSync(VANT)
    .filter((folder) => existsSync(`${VANT}/${folder}/style/index.mjs`))
    .flatMap((folder) => {
      const [, names] = /^export \{([^}]*)\}/m.exec(readFileSync(`${VANT}/${folder}/index.mjs`, 'utf8'))
      const imports = readFileSync(`${VANT}/${folder}/style/index.mjs`, 'utf8').matchAll(/import "(.*)"/g)
      const sheets = [...imports].map(([, path]) => posix.join('vant/es', folder, 'style', path))
      return names.split(',').map((name) => [name.trim(), sheets])
    }),
)

export const checkVantStyles = (file, text, sheet = readFileSync(SHEET, 'utf8')) =>
  [...text.matchAll(/^import \{([^}]*)\} from 'vant'/gm)]
    .flatMap(([, names]) => names.split(','))
    .flatMap((part) => {
      const [name] = part.trim().split(' ')
      const missing = sheetsOf.get(name)?.filter((path) => !sheet.includes(`'${path}'`))
      return missing?.length ? [`${file}: "${name}" needs ${missing.join(', ')} in ${SHEET}`] : []
    })
