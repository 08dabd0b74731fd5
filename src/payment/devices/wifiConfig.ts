import { LocalStore } from '@/platform/LocalStore'
import { secureStore } from '@/platform/secureStore'
import { thisSession } from '@/session/session'

/** The record in the local store, and its password in the protected one. */
const KEY = 'smtWifiConfig'

export interface Network {
  name: string
  password: string
}

const wifiText = (network?: Network) =>
  network ? `WIFI:1;T:wpa2_psk;S:${network.name};P:${network.password};` : 'WIFI:0;'

/** What the counter device reads. It knows no escapes, so the name and the password go in as they were typed. */
export const payloadOf = (network?: Network) => `{"wifi":"${wifiText(network)}","tax_sw":"1","idle_tas":"1"}`

const storeName = (name: string) =>
  LocalStore.setObject(KEY, { wifi: wifiText({ name, password: '' }), tax_sw: '1', idle_tas: '1' })

/** Without a network it forgets the remembered one. */
export async function rememberNetwork(network?: Network): Promise<void> {
  if (network) storeName(network.name)
  else LocalStore.remove(KEY)
  // An earlier network's password must not come back with this one's name.
  if (!network || !(await secureStore.set(KEY, network.password))) await secureStore.remove(KEY)
}

/** The stored record. Only one that an older version wrote holds a password. */
export function storedNetwork(): Network | undefined {
  const wifi = String(LocalStore.getObject(KEY).wifi ?? '')
  const [, name, password = ''] = /;S:([^]*);P:;$/.exec(wifi) ?? /;S:([^]*?);P:([^]*);$/.exec(wifi) ?? []
  return name === undefined ? undefined : { name, password }
}

/** The password of the stored network. One that stands in the record moves to the protected store. */
export async function passwordOf({ name, password }: Network): Promise<string> {
  if (!password) return (await secureStore.get(KEY)) ?? ''
  const same = thisSession()
  if ((await secureStore.set(KEY, password)) && same()) storeName(name)
  return password
}
