/*
 * Plays SQLite over the phone's kept storage. Each database is one JSON text under a "sqlite:"
 * key, with values by key inside each table, and a write reads, changes and stores it whole.
 * Statements are matched by exact patterns, and others throw a syntax error. A database must be
 * opened and its table created before query or run can use it.
 */
import type { Plugin } from '../plugin.ts'

interface Statement {
  database: string
  statement: string
  values: string[]
}

/** A database of tables with a key and a value each: it understands the few statements that the app uses. */
export const CapacitorSQLite: Plugin = ({ kept }) => {
  // createConnection checks connected to refuse a repeat, while the statements check opened.
  // Unlike the data, both are gone with the phone object.
  const connected = new Set<string>()
  const opened = new Set<string>()
  const read = (database: string) =>
    JSON.parse(kept.getItem(`sqlite:${database}`) ?? '{}') as Record<string, Record<string, string>>

  // act edits freshly parsed rows in place, so nothing lasts until setItem writes them back; if
  // something throws before that, storage is unchanged.
  function change(database: string, table: string, act: (rows: Record<string, string>) => void) {
    const tables = tablesOf(database, table)
    act(tables[table]!)
    kept.setItem(`sqlite:${database}`, JSON.stringify(tables))
    return { changes: { changes: 1 } }
  }

  function tablesOf(database: string, table: string) {
    if (!opened.has(database)) throw new Error(`${database} isn't open`)
    const tables = read(database)
    if (!tables[table]) throw new Error(`no such table: ${table}`)
    return tables
  }

  return {
    echo: ({ value }) => ({ value }),
    /** The page says which connections it knows; the others are closed. */
    checkConnectionsConsistency({ dbNames }) {
      // Clearing the set lets createConnection accept names again that it would otherwise refuse
      // as existing.
      if (!dbNames.length) connected.clear()
      return { result: dbNames.length > 0 }
    },
    isDatabase: ({ database }) => ({ result: kept.getItem(`sqlite:${database}`) !== null }),
    /** Copies files that were written without the plugin, and so lack its suffix, over its own. */
    addSQLiteSuffix({ folderPath, dbNameList }) {
      for (const database of dbNameList) {
        // A name without a file is skipped, so its database stays as it is.
        const file = kept.getItem(`file:${folderPath}/${database}`)
        if (file !== null) kept.setItem(`sqlite:${database}`, file)
      }
    },
    createConnection({ database }) {
      if (connected.has(database)) throw new Error(`Connection ${database} already exists`)
      connected.add(database)
    },
    open: ({ database }) => void opened.add(database),
    execute({ database, statements }) {
      const [, table] = /^CREATE TABLE IF NOT EXISTS (\w+) \(.+\)$/.exec(statements) ?? []
      if (!table || !opened.has(database)) throw new Error(`near "${statements}": syntax error`)
      // The stored tables are spread last, so an existing table keeps its rows and only a new one
      // starts empty.
      kept.setItem(`sqlite:${database}`, JSON.stringify({ [table]: {}, ...read(database) }))
      return { changes: { changes: 0 } }
    },
    query({ database, statement, values: [key] }: Statement) {
      const [, table] = /^SELECT value FROM (\w+) WHERE key = \?$/.exec(statement) ?? []
      if (!table) throw new Error(`near "${statement}": syntax error`)
      // A missing key leads to an empty list of values, not to a row that holds null.
      const value = tablesOf(database, table)[table]![key!]
      return { values: value === undefined ? [] : [{ value }] }
    },
    run({ database, statement, values: [key, value] }: Statement) {
      const [, into] = /^INSERT OR REPLACE INTO (\w+) \(key, value\) VALUES \(\?, \?\)$/.exec(statement) ?? []
      // "one" is set only when the WHERE part is there: then the given key is deleted, otherwise
      // every row of the table.
      const [, from, one] = /^DELETE FROM (\w+)( WHERE key = \?)?$/.exec(statement) ?? []
      if (into && value === undefined) throw new Error(`NOT NULL constraint failed: ${into}.value`)
      if (into) return change(database, into, (rows) => (rows[key!] = value!))
      if (!from) throw new Error(`near "${statement}": syntax error`)
      return change(database, from, (rows) => {
        for (const found of one ? [key!] : Object.keys(rows)) delete rows[found]
      })
    },
  }
}
