export type Fields = Record<string, any>

/** The fields of a request, whether they came in its query, as a form or as JSON. */
export function readFields(query: string, body: string, contentType: string): Fields {
  const fields = readForm(query.replace(/^\?/, ''))
  if (contentType.includes('json')) return { ...fields, ...JSON.parse(body || '{}') }
  if (contentType.includes('urlencoded')) return { ...fields, ...readForm(body) }
  if (contentType.includes('multipart')) return { ...fields, ...readTextParts(body) }
  return fields
}

/** The fields that go with an uploaded file. */
const readTextParts = (body: string): Fields =>
  Object.fromEntries([...body.matchAll(/; name="([^"]+)"\r\n\r\n(.*)\r\n/g)].map(([, name, value]) => [name, value]))

/** Puts name[field], name[] and name[0] back into records and lists. */
function readForm(text: string): Fields {
  const fields: Fields = {}
  for (const [name, value] of new URLSearchParams(text)) {
    const [first, ...rest] = name.replace(/\]/g, '').split('[') as [string, ...string[]]
    let place = fields
    let key = first
    for (const next of rest) {
      place = place[key] ??= next === '' || /^(0|[1-9]\d*)$/.test(next) ? [] : {}
      key = next === '' ? String(place.length) : next
    }
    place[key] = value
  }
  return fields
}
