import { existsSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { build, mergeConfig, type Plugin, type ResolvedConfig, type UserConfig } from 'vite'

const FOLDER = 'src/eshop'
/** It lies as deep as the pages made from it, so the relative addresses of its script and styles hold for them. */
const TEMPLATE = `${FOLDER}/index.html`

/** Each folder of the mall that has an `index.vue` is a page. */
const pagesIn = (root: string) =>
  readdirSync(join(root, FOLDER))
    .filter((name) => existsSync(join(root, FOLDER, name, 'index.vue')))
    .map((name) => `eshop/${name}/index.html`)

const copyTemplate = (pages: string[]): Plugin => ({
  name: 'mall-pages',
  enforce: 'post',
  generateBundle(_options, bundle) {
    const html = bundle[TEMPLATE]
    if (html?.type !== 'asset') return this.error(`${TEMPLATE} wasn't built`)
    for (const fileName of pages) this.emitFile({ type: 'asset', fileName, source: html.source })
    delete bundle[TEMPLATE]
  },
})

/**
 * Serves and builds `eshop/<page>/index.html`. The mall is bundled apart from the app: chunks shared with it would
 * split the app's start into several files and slow it down.
 */
export function mall(common: () => UserConfig): Plugin {
  let config: ResolvedConfig
  return {
    name: 'mall',
    configResolved: (resolved) => void (config = resolved),
    configureServer(server) {
      const pages = pagesIn(config.root)
      server.middlewares.use((request, _response, next) => {
        if (pages.some((page) => request.url?.split('?')[0] === `/${page}`)) request.url = `/${TEMPLATE}`
        next()
      })
    },
    async writeBundle() {
      const { root, mode, logLevel } = config
      const own: UserConfig = {
        root,
        mode,
        logLevel,
        plugins: [copyTemplate(pagesIn(root))],
        build: {
          outDir: config.build.outDir,
          emptyOutDir: false,
          assetsDir: 'eshop/assets',
          rolldownOptions: {
            input: join(root, TEMPLATE),
            // What most pages need comes as one file: thirty small ones compress worse and load slower.
            output: { codeSplitting: { groups: [{ name: 'common', minShareCount: 4 }] } },
          },
        },
      }
      await build({ ...mergeConfig(common(), own), configFile: false })
    },
  }
}
