/**
 * Fills the `:name` parts of a screen's address pattern and reads them back, and completes the
 * parameters a visit starts with. An omitted parameter travels as its own placeholder, which the
 * way back recognises and leaves out.
 */
export type Params = Record<string, unknown>

/** An omitted parameter keeps its placeholder, since an empty one is a value. */
export const formUrl = (url: string, params: Params) =>
  url.replace(/:(\w+)/g, (holder, name) =>
    params[name] === undefined ? holder : encodeURIComponent(String(params[name])),
  )

/**
 * Compares part by part: `/order/:id` with `/order/a%2Fb` gives `{ id: 'a/b' }`, and a differing
 * length or fixed part gives undefined.
 */
export function matchUrl(pattern: string, url: string): Params | undefined {
  const wanted = pattern.split('/')
  const given = url.split('/')
  if (wanted.length !== given.length) return undefined
  const params: Params = {}
  for (const [at, part] of wanted.entries()) {
    const value = given[at]!
    if (!part.startsWith(':')) {
      if (part !== value) return undefined
    } else if (value !== part) {
      // A malformed escape such as `%` makes the decoding throw, and counts as no match.
      try {
        params[part.slice(1)] = decodeURIComponent(value)
      } catch {
        return undefined
      }
    }
  }
  return params
}

const pathParams = (url: string) => (url.match(/:\w+/g) ?? []).map((name) => name.slice(1))

/** Path parameters become text, the others arrive as they are or take their default. */
export function fillParams({ url, params: defaults }: { url: string; params: Params }, given: Params): Params {
  const params: Params = {}
  for (const [name, standard] of Object.entries(defaults)) {
    // A shallow copy, so that visits don't share the table's default object.
    const fresh = standard !== null && typeof standard === 'object' ? { ...standard } : standard
    params[name] = given[name] === undefined ? fresh : given[name]
  }
  for (const name of pathParams(url)) {
    const value = given[name]
    // Null becomes undefined, so that `formUrl` keeps the placeholder instead of writing "null".
    params[name] = value === undefined || value === null ? undefined : String(value)
  }
  return params
}
