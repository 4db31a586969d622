/*
 * Loads what a discount screen needs in steps: industries, the merchants of the chosen one, then
 * that merchant's statuses, classes and goods. The refs merchant, chosen and keyword hold the
 * state, and watchers turn a change of the first two into just the reads that depend on it. The
 * keyword has no watcher here; it is read when the goods are next asked for. While no merchant is
 * chosen, the merchant's lists are empty and nothing is requested for them.
 */
import { computed, reactive, ref, watch } from 'vue'
import type { Amount } from '@/common/amount'
import { patiently } from '@/common/patiently'
import { REPEATED, reportCalls, storeCalls } from '@/common/requests'
import { spaced } from '@/common/spaced'
import { toldApart } from '@/common/toldApart'
import { useLastingTicks } from '@/components/lists/useLastingTicks'
import { usePagedList } from '@/components/lists/usePagedList'
import { useLoad } from '@/components/useLoad'
import { settingOf } from './discounts'

type Id = string | number

export interface DiscountMerchant {
  merchantId: Id
  merchantName: string
  promotion: Amount
  discount?: Amount
  feeFlag: Id
}
export interface DiscountGoodsRow {
  cphtId: Id
  productName: string
  norms?: string
  discount: Amount
  noVipPrice: Amount
  vipPrice: Amount
  settlePrice: Amount
  promotionFee: Amount
  feeFlag: Id
  lastModify?: string | null
}

export const ofGoods = ({ discount, promotionFee: fee, feeFlag }: DiscountGoodsRow) =>
  settingOf({ discount, fee, feeFlag })
/** With its size: each has a discount of its own. */
export const nameOf = ({ productName, norms }: DiscountGoodsRow) => spaced(productName, norms)

/** The same goods may be opened again at once. */
async function ask<Row>(path: string, asked: Record<string, unknown>) {
  const address = `/merchant/discount/${path}`
  // No data counts as an empty list, so callers can search and map the answer without a check.
  return (await patiently(() => storeCalls.get<Row[] | null>(address, asked))).data ?? []
}

/** All merchants of an industry, or those that sell goods of one name. */
export async function discountMerchants(asked: { productName?: string; tradeId?: Id }) {
  // Both fields are sent, as empty text where the caller gives none; the caller's own values are
  // spread last and win.
  const question = { productName: '', tradeId: '', ...asked }
  const found = await ask<DiscountMerchant>('merchantList', question)
  return toldApart(found, 'merchantName', 'merchantId')
}

async function homeIndustries() {
  const { data } = await reportCalls.post<{ hyid: Id; name: string }[] | null>(
    '/queryTopBarDisplayOrNot',
    {},
    { unsaid: REPEATED },
  )
  return (data ?? []).filter(({ name }) => name !== '自助店')
}

/** One merchant's goods with their discounts and fees, and what narrows them down. */
export function useDiscountedGoods(industries: boolean) {
  // Without industries there is no request for them, no promotionSort among the goods' filters and
  // no choice of a fee order.
  const trades = useLoad(async () => (industries ? homeIndustries() : []), [])
  // Replace this object as a whole to change a choice. The watcher below does not look inside it,
  // so setting one field in place would start no read, and it compares the old object with the new
  // one.
  const chosen = ref<Record<string, Id>>({
    tradeId: '',
    status: '',
    subcategoryId: '',
    sort: 1,
    fee: 1,
  })
  const merchant = ref<DiscountMerchant>()
  const merchantId = () => merchant.value?.merchantId ?? ''
  const merchants = useLoad(() => discountMerchants({ tradeId: chosen.value.tradeId }), [])
  watch(
    () => merchants.value,
    list => {
      // Read again without an answer to show: what is ticked at the merchant stays.
      if (!list.length && merchants.state === 'here') return
      // The merchant stays if the new list still has its id, otherwise the first one follows, or
      // none if the list is empty. With the same id the watcher of merchantId keeps still, so
      // ticks and filters survive.
      merchant.value = list.find(one => one.merchantId === merchantId()) ?? list[0]
    },
  )

  // Returns a loader instead of a result: the merchant and the further fields are read at each
  // run, so a restart uses the choice of that moment.
  const ofMerchant =
    <Row>(path: string, more = () => ({})) =>
    async () =>
      merchant.value ? ask<Row>(path, { merchantId: merchantId(), ...more() }) : []
  const states = useLoad(ofMerchant<{ statusid: Id; name: string }>('discountStatus'), [])
  const subcategories = useLoad(
    ofMerchant<{ subcategoryId: Id; name: string }>('subcategoryList', () => ({
      status: chosen.value.status,
    })),
    [],
  )

  const keyword = ref('')
  // Page and size are not passed on; with an infinite size the one answer is the whole list.
  const goods = usePagedList<DiscountGoodsRow>(
    async (_page, _size, filter) => (merchant.value ? ask('productList', filter) : []),
    {
      size: Number.POSITIVE_INFINITY,
      later: true,
      filter: () => ({
        merchantId: merchantId(),
        status: chosen.value.status,
        discountSort: chosen.value.sort,
        keyword: keyword.value,
        subcategoryId: chosen.value.subcategoryId,
        ...(industries && { promotionSort: chosen.value.fee }),
      }),
    },
  )
  /** A merchant's goods by now: with another discount some may have left the list as it is narrowed down. */
  const goodsNow = (keyword = '', seller = merchantId()) =>
    ask<DiscountGoodsRow>('productList', {
      merchantId: seller,
      status: '',
      discountSort: 1,
      keyword,
      subcategoryId: '',
    })
  const ticks = useLastingTicks(goods, ({ cphtId }) => cphtId, { nameOf })
  const { restart } = goods

  // Watches the id and not the object, so fresh data for the same merchant does not clear the
  // ticks.
  watch(merchantId, () => {
    ticks.clear()
    const { status, subcategoryId } = chosen.value
    states.restart()
    // Another choice reads the goods anew by itself.
    if (status || subcategoryId) chosen.value = { ...chosen.value, status: '', subcategoryId: '' }
    else restart()
    // With a status set, clearing it above already makes the next watcher read the classes, and a
    // second read here would be double. With neither status nor class set, goods and classes are
    // both read from here.
    if (!status) subcategories.restart()
  })
  watch(chosen, (now, before) => {
    const changes = (...names: string[]) => names.some(name => now[name] !== before[name])
    // Another industry reads the merchants alone. If that changes the merchant, the watcher above
    // reads the rest; going on here would ask for goods of the former one.
    if (changes('tradeId')) return merchants.restart()
    if (changes('status')) subcategories.restart()
    if (changes('status', 'subcategoryId', 'sort', 'fee')) restart()
  })
  // Goods of another status may be of other classes.
  watch(
    () => subcategories.value,
    found => {
      const { subcategoryId } = chosen.value
      // Until the classes are there, a missing one proves nothing, so the choice is kept. Dropping
      // it assigns a new object and thereby reads the goods again.
      if (!subcategoryId || subcategories.state !== 'here') return
      if (!found.some(one => one.subcategoryId === subcategoryId))
        chosen.value = { ...chosen.value, subcategoryId: '' }
    },
  )

  const order = (text: string) => [
    { text: `${text}升序`, value: 1 },
    { text: `${text}降序`, value: 2 },
  ]
  // A status that comes with an empty id is left out, because the fixed first option already has
  // that value.
  const filters = computed(() => [
    {
      name: 'status',
      options: [
        { text: '折扣状态', value: '' },
        ...states.value
          .filter(({ statusid }) => statusid !== '')
          .map(({ name, statusid }) => ({ text: name, value: statusid })),
      ],
    },
    {
      name: 'subcategoryId',
      options: [
        { text: '全部分类', value: '' },
        ...subcategories.value.map(({ name, subcategoryId }) => ({
          text: name,
          value: subcategoryId,
        })),
      ],
    },
    { name: 'sort', options: order('折扣') },
    ...(industries ? [{ name: 'fee', options: order('推广') }] : []),
  ])

  // Refs are unwrapped in here, so users read and assign merchant, chosen and keyword without
  // .value. Destructuring these would cut them off from later changes.
  return reactive({
    trades,
    merchants,
    merchant,
    chosen,
    filters,
    /** Where the filters come from. */
    loads: [states, subcategories],
    keyword,
    goods,
    goodsNow,
    ticks,
    restart,
  })
}
