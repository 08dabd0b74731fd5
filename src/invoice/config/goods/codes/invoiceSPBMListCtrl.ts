/*
 * Drives one level of the commodity code tree. Its rows are the children of `pid` or, while the
 * search box holds text, the codes proposed for that text. Tapping a summary code opens the next
 * level, and tapping another one leaves it in `spbmObj` and goes back past the open levels, where
 * the add screen reads it on entering.
 */
import { computed, onUnmounted, shallowRef, watch } from 'vue'
import { askBackEnd } from '@/invoiceGateway/askBackEnd'
import { InvoiceService } from '@/invoiceGateway/InvoiceService'
import { spbmObj } from '@/invoiceGateway/spbmObj'
import { ask } from '@/services/ask'
import { asList } from '@/services/backend/asList'
import { required } from '@/services/backend/reply'
import { EventReport } from '@/services/operations/EventReport'
import type { CommodityCodeItem } from '@/services/replies/invoices'
import { seller } from '@/session/user'
import { showDialog } from '@/ui/dialogs'
import { wholeList } from '@/ui/lists/pagedList'
import { back, go, onEnter } from '@/ui/navigation'
import { holdLoading } from '@/ui/overlay'
import { NOTICE } from '@/ui/popups'
import { latest, once } from '@/ui/waiting'

const fetchChildren = (pid: string, wanted: () => boolean) =>
  askBackEnd(InvoiceService.getCommodityCode, pid, {
    wanted,
    loading: '数据请求中...',
    alert: NOTICE,
    words: { refused: '网络请求失败' },
    read: ({ data }) => asList<CommodityCodeItem>(data),
    log: { title: '获取商品编码失败', description: '网络请求失败', scene: 'invoiceSPBMListCtrl', sentAs: 'pid' },
  })

/** Proposals come as a list or as a record of entries, and name a code once for each reason to propose it. */
function readProposals(data: object): CommodityCodeItem[] {
  // An object with its own SPBM is a single code and must not be split into its fields.
  // `Object.values` opens a list and a record alike.
  const codes = asList<CommodityCodeItem>('SPBM' in data ? data : Object.values(data))
  // Keeps the first entry of each code: for 101, 102, 101 the third finds index 0 instead of its
  // own 2 and is dropped.
  return codes.filter(({ SPBM }, at) => codes.findIndex((other) => other.SPBM === SPBM) === at)
}

/** The codes that the back end proposes for the typed goods name. */
function smartCoding() {
  const searchText = shallowRef('')
  const query = computed(() => searchText.value.trim())
  /** Absent until a search has been answered. */
  const proposals = shallowRef<CommodityCodeItem[]>()
  const newest = latest()

  // The watched text is trimmed, so adding a blank at the end starts no new search.
  watch(query, async (spmc, _before, onOutdated) => {
    const wanted = newest()
    const sh = seller().xsfnsrsbh
    // Only an empty box clears the proposals; earlier ones stay while a changed name is being
    // looked up. Without a tax number no search is sent.
    if (!spmc) proposals.value = undefined
    if (!spmc || !sh) return
    const release = holdLoading('查询中...')
    // Vue runs this cleanup before the watcher's next run and when it stops, so an overtaken
    // search doesn't hold its loading notice. After an answered search `release` is called a
    // second time this way.
    onOutdated(release)
    const answer = await ask(EventReport.CommodityZnfm({ spmc, sh }), {
      wanted,
      // An answer without data gives an empty list, which differs from the undefined of a search
      // not yet answered.
      read: ({ data }) => (data ? readProposals(required(typeof data === 'object' && data)) : []),
      log: {
        service: 2,
        title: '智能赋码查询失败',
        description: `商品名称:${spmc},税号：${sh}`,
        scene: 'invoiceSPBMConfig',
      },
    })
    release()
    if (answer.outcome === 'done') proposals.value = answer.reply
  })

  return { searchText, proposals, isSearching: computed(() => !!query.value) }
}

/** One level of the code tree. `depth` counts the levels that are open above the add screen, this one included. */
export function invoiceSPBMListCtrl({ pid = '0', depth }: { pid?: string; depth: number }) {
  const children = wholeList((wanted) => fetchChildren(pid, wanted))
  const search = smartCoding()

  onEnter(() => {
    search.searchText.value = ''
    void children.refresh()
  })
  onUnmounted(children.clear)

  // The code must be stored before going back, because the add screen reads it on entering.
  const addSPBM = once((code: CommodityCodeItem) => {
    spbmObj.setter(code)
    return back(depth)
  })

  // During a search no level opens, so a proposed summary code is picked like any other.
  const opensLevel = (code: CommodityCodeItem) => !search.isSearching.value && code.HZX === 'Y'

  return {
    ...search,
    children,
    codes: computed(() => (search.isSearching.value ? (search.proposals.value ?? []) : children.rows)),
    opensLevel,
    // From depth 1 a summary code opens depth 2, and a pick there goes back two screens.
    tapCode: (code: CommodityCodeItem) =>
      opensLevel(code) ? go('invoiceSPBMList', { pid: code.SPBM, depth: depth + 1 }) : addSPBM(code),
    showSPBMDetail: (code: CommodityCodeItem) => showDialog('invoiceSPBMDetailModal', { code }),
  }
}
