export interface HttpRequest {
  method?: 'GET' | 'POST'
  body?: string | FormData
  contentType?: string
  headers?: Record<string, string>
  /** How long to wait for the whole answer. A phone without a connection fails at once. */
  patienceMs?: number
}

// On phones Capacitor's own `fetch` takes the place of the page's. It uses this, and older web views are without it.
if (!(Object as { fromEntries?: unknown }).fromEntries)
  Object.assign(Object, {
    fromEntries(entries: Iterable<[string, unknown]>) {
      const record: Record<string, unknown> = {}
      for (const [name, value] of entries) record[name] = value
      return record
    },
  })

/**
 * Sends one request and gives the reply's body: parsed where it is JSON, else as text. Rejects when no connection,
 * no success status or no readable JSON comes back.
 */
export async function send(address: string, { patienceMs = 30_000, ...request }: HttpRequest = {}): Promise<unknown> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('No answer in time')), patienceMs)
  })
  try {
    return await Promise.race([answer(address, request), tooLate])
  } finally {
    clearTimeout(timer)
  }
}

async function answer(address: string, { method = 'GET', body, contentType, headers }: HttpRequest) {
  const response = await fetch(address, {
    method,
    body,
    headers: contentType ? { 'Content-Type': contentType, ...headers } : headers,
    cache: 'no-store',
  })
  if (!response.ok) throw new Error(`Status ${response.status}`)
  const text = await response.text()
  const isJson = /\bjson\b/i.test(response.headers.get('Content-Type') ?? '') || /^\s*[{[]/.test(text)
  return isJson ? JSON.parse(text) : text
}
