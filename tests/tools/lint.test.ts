/*
 * Runs three checks from the tools directory on small made-up sources: imports between
 * directories, refused CSS, and missing style sheets of Vant. Each check returns a list of
 * problems, so an empty list means that the text is allowed.
 */
import { expect, test } from 'vitest'
import { checkFloors } from '../../tools/floors.mjs'
import { checkStyles } from '../../tools/oldStyles.mjs'
import { checkVantStyles } from '../../tools/vantStyles.mjs'

// Type-only, dynamic, relative and multi-line imports are refused like plain ones, and so are
// re-exports. The direction counts: home may import from payment, but payment not from home.
test.each([
  ['src/ui/a.ts', "import { b } from '../services/b'", false],
  ['src/ui/a.ts', "import type { B } from '@/services/b'", false],
  ['src/push/a.ts', "const b = () => import('@/home/b.vue')", false],
  ['src/home/a.ts', "import {\n  b,\n} from '@/shell/b'", false],
  ['src/brandNew/a.ts', "import { b } from '@/guards/access'", false],
  ['src/home/a.ts', "import { b } from '@/payment/b'", true],
  ['src/payment/a.ts', "import { b } from '@/home/b'", false],
  ['src/invoiceGateway/a.ts', "export { b } from '../invoice/issue/b'", false],
  ['src/eshop/a.ts', "import { b } from '@/account/b'", false],
  ['src/main.ts', "import '../simulator/phone/install.ts'", false],
])('%s: %s is allowed: %s', (file, text, allowed) => expect(checkFloors(file, text).length === 0).toBe(allowed))

// The allowed row shows that grid-gap is not taken for gap, nor minmax() for min(), and that
// comments are skipped.
test.each([
  ['gap: 4px', false],
  ['aspect-ratio: 1', false],
  ['width: min(4px, 5%)', false],
  ['height: 100dvh', false],
  ['grid-gap: 4px; grid-template-columns: minmax(0, 1fr); /* gap: 1px */', true],
])('the style %s is allowed: %s', (style, allowed) =>
  expect(checkStyles('a.vue', `<style scoped>a { ${style} }</style>`).length === 0).toBe(allowed),
)

test.each([
  ['Loading as Spinner, type ToastOptions', []],
  ['Icon, Field', ['cell', 'field']],
  ['Popup', ['overlay']],
  ['showToast', ['overlay', 'toast']],
])('%s: the styles of %j are missing', (names, missing) => {
  // Field needs the sheet of cell besides its own, and neither is in this list.
  const sheet = ['style/base', 'badge/index', 'icon/index', 'loading/index', 'popup/index']
  const imports = sheet.map((name) => `@import 'vant/es/${name}.css';`).join()
  const [problem = ''] = checkVantStyles('a.vue', `import { ${names} } from 'vant'`, imports)
  expect([...problem.matchAll(/es\/([\w-]+)/g)].map(([, name]) => name)).toEqual(missing)
})
