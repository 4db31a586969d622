import { computed, type Ref, ref } from 'vue'
import { storeService } from '@/common/requests'
import type { GoodsSpec } from '../goods'
import { type ActivityQuery, activityOf, isLinked, type Quote } from './activities'

async function presaleDay({ cphtid }: GoodsSpec) {
  type Presale = { cphtid: number; psrq?: string }
  const family = '/activity/presaleSerProducts/'
  const { data: classes } = await storeService.post<{ bigTypeId: number }[] | null>(
    `${family}selectActivitySaleDl`,
  )
  for (const { bigTypeId: dlId } of classes ?? []) {
    const { data } = await storeService.post<Presale[] | null>(
      `${family}selectActivityPresaleSerProductsList`,
      { dlId, pageNum: 1, pageSize: 1000 },
    )
    const presale = data?.find(one => Number(one.cphtid) === Number(cphtid))
    if (presale?.psrq) return presale.psrq
  }
  return ''
}

/** How the services quote and take an order: group buys, flash sales and presales have calls of their own. */
export function useActivityCalls(spec: () => GoodsSpec, units: Ref<number>, query: ActivityQuery) {
  /** When a presale is delivered: only the list of presales names it, and a link from there. */
  const found = ref<{ cphtid: number; psrq: string }>()
  const psrq = computed(
    () =>
      (isLinked(query, spec()) && query.psrq) ||
      (found.value?.cphtid === spec().cphtid ? found.value!.psrq : ''),
  )
  /** How many of its spec a presale holds, and the change on its way there: the newest comes last. */
  let held = { cphtid: 0, num: 0 }
  let change = Promise.resolve('')
  async function hold() {
    const num = units.value
    const { cphtid } = spec()
    const less = held.cphtid === cphtid && num < held.num
    const { data: line } = await storeService.post<string | number | null>(
      '/activity/presaleSerProducts/activityPresaleSerProductsAddCart',
      { cphtId: cphtid, num, type: less ? 1 : 2 },
      { send: 'query' },
    )
    held = { cphtid, num }
    return String(line ?? '')
  }

  async function presaleQuote() {
    if (!psrq.value) found.value = { cphtid: spec().cphtid, psrq: await presaleDay(spec()) }
    change = change.then(hold, hold)
    const lines = await change
    const path = '/shopping/activityPresaleSerProductsGetHt'
    const sent = { gwcmxids: lines, psrq: psrq.value }
    const { data } = await storeService.post<Quote | null>(path, sent, { send: 'query' })
    return data ? { ...data, lines } : undefined
  }

  /** With the cart lines that the services keep for this order alone. */
  async function ask(): Promise<(Quote & { lines: string }) | undefined> {
    if (activityOf(spec()) === 'presale') return presaleQuote()
    const { gwcmxids, jeobj } = await storeService.get('/GroupActivity/getHt', {
      cphtid: spec().cphtid,
    })
    return jeobj && { ...jeobj, lines: String(gwcmxids) }
  }

  /** Orders the lines of a quote, and answers the order's number. */
  async function place(lines: string): Promise<string | number> {
    const settings = { mask: '请稍后...' } as const
    const activity = activityOf(spec())
    if (activity === 'group')
      return (
        await storeService.get<string | number>(
          '/GroupActivity/doOrder',
          { gwcId: lines },
          settings,
        )
      ).data
    if (activity === 'flash') {
      const flash = { cphtid: spec().cphtid, num: units.value }
      return (await storeService.get('activity/addFlashSaleCart', flash, settings)).orderid
    }
    const path = '/activityPresaleSerProductsDoOrder'
    return (
      await storeService.post(
        path,
        { ids: lines, psrq: psrq.value },
        { ...settings, send: 'query' },
      )
    ).orderid
  }

  /** An order has taken what was held for it. */
  function release(cphtid: number) {
    held = { cphtid, num: 0 }
  }

  return { psrq, ask, place, release }
}
