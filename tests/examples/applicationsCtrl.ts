/*
 * Supplies a screen with a paged list of applications: entering the screen starts the load, each
 * page is asked of the back end, and the answer is turned into rows and a numeric count.
 */
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { asList } from '@/services/backend/asList'
import { pagedList } from '@/ui/lists/pagedList'
import { onEnter } from '@/ui/navigation'

export function applicationsCtrl({ unionMerchantId }: { unionMerchantId?: string }) {
  const applications = pagedList(
    (page, wanted) =>
      askBackEnd(
        InvoiceService.hasAppliedList,
        { unionMerchantId, page },
        { wanted, read: ({ data, totalCount }) => ({ rows: asList(data), count: Number(totalCount) }) },
      ),
    { size: 20, key: ({ seq }) => seq },
  )
  onEnter(applications.load)
  return { applications }
}
