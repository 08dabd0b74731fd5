import type { SQLiteConnection, SQLiteDBConnection } from '@capacitor-community/sqlite'
import { hasNativeSide, platform } from '@/platform/native'
import { showAlert } from '@/ui/popups'

let opening: Promise<SQLiteDBConnection> | undefined

async function connection() {
  if (!hasNativeSide()) throw new Error('There is no database here')
  const { CapacitorSQLite, SQLiteConnection } = await import('@capacitor-community/sqlite')
  return new SQLiteConnection(CapacitorSQLite)
}

async function open(file: string, table: string, columns: string): Promise<SQLiteDBConnection> {
  const sqlite = await connection()
  // After a reload of the page the native side still holds the connection of the page before.
  await sqlite.checkConnectionsConsistency()
  if (!(await sqlite.isDatabase(file)).result) await adoptOlderFile(sqlite, file)
  const database = await sqlite.createConnection(file, false, 'no-encryption', 1, false)
  await database.open()
  await database.execute(`CREATE TABLE IF NOT EXISTS ${checked(table)} (${columns})`)
  return database
}

/** The plugin adds a suffix to the names of its files, so it doesn't see the one that an earlier version wrote. */
async function adoptOlderFile(sqlite: SQLiteConnection, file: string): Promise<void> {
  const folders = platform() === 'IOS' ? ['default', 'Library', 'Library/LocalDatabase'] : ['default']
  for (const folder of folders) await sqlite.addSQLiteSuffix(folder, [file]).catch(() => {})
}

/** A table's name can't be bound like a value. */
function checked(table: string): string {
  if (!/^\w+$/.test(table)) throw new Error(`"${table}" is no name of a table`)
  return table
}

/** Waits for the opening that is under way. A statement that fails rejects with nothing. */
async function run(act: (database: SQLiteDBConnection) => Promise<unknown>): Promise<any> {
  if (!opening) throw new Error("The database isn't open")
  return act(await opening).catch(() => Promise.reject())
}

/** The one table of the phone's own database: values under text keys, which outlive an emptied local store. */
export const SqliteDB = {
  async initDatabase(file: string, table: string, columns: string): Promise<void> {
    opening = open(file, table, columns)
    await opening.catch(() => {})
  },

  async keyValueInsertOrUpdate(key: string, value: unknown): Promise<'success'> {
    const row = [key, JSON.stringify(value)]
    await run((database) => database.run('INSERT OR REPLACE INTO KeyValue (key, value) VALUES (?, ?)', row))
    return 'success'
  },

  /** Rejects when the key was never stored. */
  async getKeyValue<T = string>(key: string): Promise<T> {
    const { values } = await run((database) => database.query('SELECT value FROM KeyValue WHERE key = ?', [key]))
    return values.length ? JSON.parse(values[0].value) : Promise.reject()
  },

  deleteKeyValue: (key: string) =>
    void run((database) => database.run('DELETE FROM KeyValue WHERE key = ?', [key])).catch(() => {}),

  clearTableValue: (table: string) =>
    void run((database) => database.run(`DELETE FROM ${checked(table)}`)).catch(() => {}),

  async echoTest(): Promise<void> {
    const text = await connection()
      .then((sqlite) => sqlite.echo('test'))
      .then(
        () => 'Echo test OK',
        (error) => `Echo test ERROR: ${error}`,
      )
    await showAlert(text)
  },
}
