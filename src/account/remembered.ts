import { shallowRef } from 'vue'
import { LocalStore } from '@/platform/LocalStore'
import { SqliteDB } from '@/services/SqliteDB'
import { chooseAction, showAlert } from '@/ui/popups'
import { newLoginForm } from './login/loginForm'

const MOST_SHOWN = 5

/** The accounts that signed in on this phone, separated by commas, the latest last. */
export const Account = shallowRef<string>()

/** Brings the remembered accounts back; the phone's database still has them when the store was emptied. */
export async function checkAccount(): Promise<void> {
  Account.value = named(LocalStore.get('Account'))
  if (Account.value) return
  const kept = named(await SqliteDB.getKeyValue('Account').catch(() => undefined))
  if (!kept) return
  Account.value = kept
  LocalStore.set('Account', kept)
}

/** Older versions stored the word "undefined" for an account without a name. */
const named = (accounts: unknown) =>
  String(accounts ?? '')
    .split(',')
    .filter((account) => account && account !== 'undefined')
    .join(',') || undefined

/** Puts the account that has just signed in at the end of the list. One that another app handed over has no name. */
export function accountRemember(account: string | undefined): void {
  if (!account) return
  const others = (named(LocalStore.get('Account'))?.split(',') ?? []).filter((other) => other !== account)
  const accounts = [...others, account].join(',')
  LocalStore.set('Account', accounts)
  SqliteDB.keyValueInsertOrUpdate('Account', accounts).catch(() => {})
}

/** Lets the user choose one of the latest accounts for the login form. */
export async function openAccountMenu(): Promise<void> {
  await checkAccount()
  if (!Account.value) return showAlert('暂未登陆过用户！')
  const all = Account.value.split(',')
  const shown = all.slice(-MOST_SHOWN)
  if (all.length > MOST_SHOWN) shown.reverse()
  const chosen = await chooseAction(shown, '选择账号登陆')
  if (chosen !== undefined) newLoginForm(shown[chosen])
}
