export interface HttpRequest {
  method?: 'GET' | 'POST'
  body?: string | FormData
  contentType?: string
  headers?: Record<string, string>
  /** How long to wait for the whole response, 30 s unless given. A phone without a connection fails at once. */
  timeoutMs?: number
}

/** The timeout of requests that wait for a tax device or a payment channel. */
export const SLOW_MS = 90_000

// On phones Capacitor replaces `fetch` with its own, which uses this. Older web views lack it.
if (!(Object as { fromEntries?: unknown }).fromEntries)
  Object.assign(Object, {
    fromEntries(entries: Iterable<[string, unknown]>) {
      const record: Record<string, unknown> = {}
      for (const [name, value] of entries) record[name] = value
      return record
    },
  })

/** Sends one request and gives the response's body as text. Rejects on a timeout, a network error or an error status. */
export async function transmit(address: string, { timeoutMs = 30_000, ...request }: HttpRequest = {}): Promise<string> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('Timeout')), timeoutMs)
  })
  try {
    return await Promise.race([fetchText(address, request), timeout])
  } finally {
    clearTimeout(timer)
  }
}

/**
 * The same for a JSON response, whatever its content type says. Also rejects when the body is no record or list: on
 * phones, Capacitor hands a broken JSON body on as a JSON text.
 */
export async function send(address: string, request?: HttpRequest): Promise<object> {
  const body: unknown = JSON.parse(await transmit(address, request))
  if (typeof body !== 'object' || !body) throw new Error('Unreadable response')
  return body
}

async function fetchText(address: string, { method = 'GET', body, contentType, headers }: HttpRequest) {
  const response = await fetch(address, {
    method,
    body,
    headers: contentType ? { 'Content-Type': contentType, ...headers } : headers,
    cache: 'no-store',
  })
  if (!response.ok) throw new Error(`Status ${response.status}`)
  return response.text()
}
