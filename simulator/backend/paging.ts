/** The rows of one page. Pages count from 1; both numbers may be the texts of a request. */
export function rowsOfPage<Row>(rows: Row[], page: unknown, size: unknown): Row[] {
  const first = (Number(page) - 1) * Number(size)
  return rows.slice(first, first + Number(size))
}
