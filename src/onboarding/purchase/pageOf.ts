import { asList } from '@/services/backend/asList'
import type { RowsPage } from '@/services/replies/onboarding'
import type { Page } from '@/ui/lists/pagedList'

/** A response with `rows` and `total` as a page of a list. */
export const pageOf = <Row>({ rows, total }: Partial<RowsPage<Row>>): Page<Row> => ({
  rows: asList(rows),
  count: Number(total),
})
