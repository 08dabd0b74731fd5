/** The one table of the phone's own database. */
export const SqliteDB = {
  async initDatabase(_file: string, _table: string, _columns: string): Promise<void> {},
  async keyValueInsertOrUpdate(_key: string, _value: unknown): Promise<'success'> {
    return 'success'
  },
  /** Rejects when the key was never stored. */
  async getKeyValue<T = string>(_key: string): Promise<T> {
    throw new Error('not built yet')
  },
}
