/** Percent-encodes a text for an address or a form. Half a character, as a cut-off emoji leaves it, doesn't stop it. */
export const encode = (value: unknown) => encodeURIComponent(String(value).replace(/[\uD800-\uDFFF]/gu, '\uFFFD'))

/**
 * The one encoding of form bodies and query strings: fields in their order, records as name[field], lists as name[]
 * or name[index], nothing for an empty list or record, and a blank as "+".
 */
export function encodeForm(fields: object): string {
  const pairs: string[] = []
  for (const [name, value] of Object.entries(fields)) add(pairs, name, value)
  return pairs.join('&').replace(/%20/g, '+')
}

const isRecord = (value: unknown): value is object => typeof value === 'object' && value !== null

function add(pairs: string[], name: string, value: unknown): void {
  if (Array.isArray(value)) {
    value.forEach((element, at) => {
      const plain = element !== null && element !== undefined && !isRecord(element)
      add(pairs, plain ? `${name}[]` : `${name}[${at}]`, element)
    })
  } else if (isRecord(value)) {
    for (const [field, inner] of Object.entries(value)) add(pairs, `${name}[${field}]`, inner)
  } else {
    pairs.push(`${encode(name)}=${encode(value ?? '')}`)
  }
}

/** Escapes what may not stand in an address, and leaves alone what is escaped already. */
export const encodeAddress = (address: string) =>
  encodeURI(address.trim().replace(/[\uD800-\uDFFF]/gu, '\uFFFD')).replace(/%25(?=[\dA-F]{2})/gi, '%')
