/*
 * Adds the simulator to a Vite development server. Its middleware answers the notes stream and the
 * paths that the back end knows, and passes other requests on to Vite. relay translates between
 * Node's request and response and the web-standard ones that the back end handles. Requests share
 * one back end, held in running, so its state lasts from one request to the next.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Plugin, ViteDevServer } from 'vite'
import type { Backend } from './backend/backend.ts'

/** While developing, one server gives the app, the phone around it and the back end behind it. */
export function simulator(): Plugin {
  return {
    name: 'simulator',
    apply: 'serve',
    transformIndexHtml: {
      order: 'pre',
      // replace changes only the first '<script', and module scripts run in document order, so the
      // phone is installed before the app's own modules run.
      handler: (html, { path }) =>
        ['/index.html', '/src/eshop/index.html'].includes(path)
          ? html.replace('<script', '<script type="module" src="/simulator/phone/install.ts"></script>\n    <script')
          : html,
    },
    configureServer(server) {
      // Added directly and not from a returned function, so it sees requests before Vite's own
      // middlewares do.
      server.middlewares.use((request, response, next) => {
        if (request.url === '/') request.url = '/simulator/panel/index.html'
        answer(server, request, response).then(
          (answered) => answered || next(),
          // As on the phone, a lost connection gives no response at all.
          () => request.destroy(),
        )
      })
    },
  }
}

let running: { create: unknown; backend: Backend } | undefined

async function currentBackend(server: ViteDevServer): Promise<Backend> {
  const { createBackend } = await server.ssrLoadModule('/simulator/backend/backend.ts')
  // Vite gives the same createBackend until the module is loaded anew after an edit; a different
  // one brings a new back end, and the old one's state is gone. With no await between check and
  // assignment, simultaneous first requests still share one.
  if (running?.create !== createBackend) running = { create: createBackend, backend: createBackend() }
  return running!.backend
}

async function answer(server: ViteDevServer, request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
  // Must come before the next test, which leaves paths under /simulator to Vite.
  if (url.pathname === '/simulator/notes') return sendNotes(await currentBackend(server), request, response)
  if (/^\/(@|src|simulator|node_modules|index)/.test(url.pathname)) return false
  const backend = await currentBackend(server)
  if (!backend.knows(url.pathname)) return false
  await relay(backend, request, response)
  return true
}

/** Passes a Node request to the back end. Rejects to simulate a lost connection. */
export async function relay(backend: Backend, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const url = new URL(request.url ?? '/', `http://${request.headers.host}`)
  const chunks: Buffer[] = []
  // The body is gathered whole before the back end sees it. Without chunks it stays undefined,
  // because Request throws when a GET has a body.
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const reply = await backend.handle(
    new Request(url, {
      method: request.method,
      headers: request.headers as Record<string, string>,
      body: chunks.length ? Buffer.concat(chunks) : undefined,
    }),
  )
  response.writeHead(reply.status, Object.fromEntries(reply.headers))
  response.end(Buffer.from(await reply.arrayBuffer()))
}

/** Streams the back end's side effects, such as SMS codes, to the panel. */
function sendNotes(backend: Backend, request: IncomingMessage, response: ServerResponse): boolean {
  response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-cache' })
  // A blank line ends an event in this format, so the note goes out as JSON, which escapes its
  // line breaks.
  const write = (note: string) => response.write(`data: ${JSON.stringify(note)}\n\n`)
  // A panel that connects late first gets up to five of the latest notes, then new ones until its
  // connection closes.
  backend.notes.slice(-5).forEach(write)
  request.on('close', backend.onNote(write))
  return true
}
