// Playwright can't drive Chromium 64, so these tests speak the DevTools protocol themselves.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect } from '@playwright/test'
import { WebSocket } from 'ws'

const FLAGS = ['--headless', '--no-sandbox', '--no-zygote', '--disable-gpu', '--disable-background-networking']

/** Starts the browser with an empty profile, and connects to its one page. */
export async function launch(binary: string) {
  const profile = mkdtempSync(join(tmpdir(), 'terminal-'))
  // Port 0 lets the browser choose a free port, so several can run side by side. It reports its
  // choice on stderr, which is collected below.
  const browser = spawn(binary, [...FLAGS, '--remote-debugging-port=0', `--user-data-dir=${profile}`, 'about:blank'])
  // Waiting starts here and not in `close`, because an exit that came before the listener would be
  // missed and `close` would hang.
  const exited = once(browser, 'exit')
  let output = ''
  browser.stderr.on('data', (text) => (output += text))

  let address = ''
  // Any failure in here means "not yet": the port isn't printed, the address doesn't answer, or no
  // page is listed. The whole block is repeated until it passes or 30 seconds are over.
  await expect(async () => {
    const [, port] = /ws:\/\/[\d.]+:(\d+)/.exec(output) ?? []
    expect(port, `The browser doesn't start: ${output}`).toBeDefined()
    const targets: Record<string, string>[] = await (await fetch(`http://127.0.0.1:${port}/json`)).json()
    address = targets.find(({ type }) => type === 'page')!.webSocketDebuggerUrl!
  }).toPass({ timeout: 30_000, intervals: [100] })
  const socket = new WebSocket(address, { perMessageDeflate: false })
  await once(socket, 'open')

  /** Uncaught exceptions, and what was logged as an error. */
  const errors: string[] = []
  const callbacks: ((result: any) => void)[] = []
  socket.on('message', (text) => {
    const { id, result = {}, method, params } = JSON.parse(String(text))
    // Ids start at 1, so this skips events, which carry none.
    if (id) callbacks[id - 1]!(result)
    if (method === 'Runtime.exceptionThrown')
      errors.push(params.exceptionDetails.exception?.description ?? params.exceptionDetails.text)
    if (method === 'Runtime.consoleAPICalled' && params.type === 'error')
      errors.push(params.args.map((it: Record<string, unknown>) => it.description ?? it.value).join(' '))
  })

  // `push` returns the new length, which serves as the id: the first command gets 1 and its
  // callback sits at index 0. A refused command has no `result` and resolves to `{}`, so callers
  // never see a rejection.
  const send = (method: string, params?: object) =>
    new Promise<any>((resolve) => socket.send(JSON.stringify({ id: callbacks.push(resolve), method, params })))
  // Exceptions and console messages are reported only once this domain is enabled.
  await send('Runtime.enable')
  await send('Page.enable')

  async function close(): Promise<void> {
    socket.terminate()
    browser.kill()
    // The profile can be removed only when the browser no longer writes to it.
    await exited
    rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
  }
  return { send, errors, close }
}
