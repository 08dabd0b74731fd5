export type Query = Record<string, string | undefined>

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** The query of an address. A value ends at a second "=" and keeps its "+". Pages get theirs as the prop `query`. */
export function getCurrentParams(address?: string): Query {
  const [, search] = /\?([^]*)/.exec(address || location.href) ?? []
  const query: Query = {}
  for (const piece of search?.split('&') ?? []) {
    const [key, value = ''] = piece.split('=')
    if (key) query[key] = decode(value)
  }
  return query
}
