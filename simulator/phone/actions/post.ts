/** A request of the native part itself. Rejects when the connection is lost, and the action then fails. */
export async function post(address: string, fields: object): Promise<Record<string, any>> {
  const headers = { 'Content-Type': 'application/json' }
  return (await fetch(address, { method: 'POST', headers, body: JSON.stringify(fields) })).json()
}
