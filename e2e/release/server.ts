import { existsSync, readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { extname, join } from 'node:path'
import { createBackend } from '../../simulator/backend/backend.ts'
import { relay } from '../../simulator/server.ts'
import { BUILDS, ORIGIN, type Edition } from './builds.ts'

const TYPES: Record<string, string> = {
  '.html': 'text/html',
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.svg': 'image/svg+xml',
}

/** Serves the build of one edition, with a new simulated back end behind it. */
export async function serve(edition: Edition) {
  const backend = createBackend()
  const server = createServer((request, response) => {
    const { pathname, searchParams } = new URL(request.url!, origin)
    // Capacitor's bridge asks the app's own server for what the page gets with `fetch`.
    if (pathname === '/_capacitor_http_interceptor_') request.url = searchParams.get('u')!
    // The simulated back end names some pictures of the sources.
    const file = join(/^\/(src|simulator)\//.test(pathname) ? '.' : `${BUILDS}/${edition}`, pathname)
    if (extname(file) && existsSync(file)) {
      const content = readFileSync(file)
      response.writeHead(200, { 'Content-Type': TYPES[extname(file)] ?? 'application/octet-stream' })
      response.end(extname(file) === '.js' ? String(content).replaceAll(ORIGIN, origin) : content)
    } else relay(backend, request, response).catch(() => request.destroy())
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  function close(): void {
    server.closeAllConnections()
    server.close()
  }
  return { origin, backend, close }
}
