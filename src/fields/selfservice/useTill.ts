import { computed, inject, reactive, ref, toRaw, watch } from 'vue'
import { sum, weight } from '@/common/amount'
import { systemVersion } from '@/common/config'
import { pageEvents } from '@/common/events'
import { confirm, toast } from '@/common/feedback'
import { firstNames } from '@/common/firstNames'
import { isYes } from '@/common/flags'
import { goodsCode } from '@/common/goodsCode'
import type { OfflineStore } from '@/common/offlineStores'
import { daysBack, today } from '@/common/period'
import { CallError, type CallSettings, mayBeDone, storeCalls } from '@/common/requests'
import { setStored, storedList } from '@/common/storage'
import { useAction } from '@/components/useAction'
import { useDay } from '@/components/useDay'
import { answered, useLoad } from '@/components/useLoad'
import { openScreen, useScreen } from '@/components/useScreen'
import { speak } from '@/platform/speak'
import { goodsOfPlu, naming } from './scales'
import {
  isWeighed,
  memberOf,
  type StoreMember,
  type TillLine,
  type TillOrder,
  tillAmounts,
} from './till'

interface OpenOrder {
  id: number
  code: string
}
/** Pages hand ids on as texts, and services may send them so. */
const withNumber = (order: OpenOrder) => ({ ...order, id: Number(order.id) })
export const PENDING = '30255'
/** Which orders this till has rung up, the latest first: those of other tills may be in use there. */
const OWN = 'shoukuandan'
const ownOrders = () => storedList<number>(OWN)
const keepOwn = (id: number) =>
  setStored(OWN, [id, ...ownOrders().filter(one => one !== id)].slice(0, 50))

/** The orders that a cashier of a store keeps open, and the one that is being rung up. */
export function useTill(store: () => OfflineStore | undefined) {
  const current = ref<OpenOrder>()
  /** Of two open tills only the one in sight opens orders; the other follows. */
  const { visible } = inject(openScreen)!
  const storeId = () => store()?.offlineStoreId
  /** Which orders are listed: the cashier may look for one of another day. */
  const day = useDay(() => daysBack(0))
  const keys = ref('')
  const isLookingBack = () => Boolean(keys.value) || day.value[0] !== today()
  /** Of another day: today's list does not name it. */
  let older: OpenOrder | undefined
  function pick(order: OpenOrder) {
    older = isLookingBack() ? order : undefined
    keepOwn(order.id)
    isNext = false
    current.value = order
  }

  const orders = useLoad(
    async asked => {
      if (!storeId()) return []
      const { data } = await storeCalls.post<OpenOrder[] | null>('/cashdesk/listorder', {
        keys: asked,
        n000067: storeId(),
        pageNum: 1,
        pageSize: 2000,
        riqi: day.value[0].replaceAll('-', ''),
        state: PENDING,
      })
      return (data ?? []).map(withNumber)
    },
    [],
    () => keys.value,
  )
  /** The last order has been paid: the next customer's goods must not go on a parked one. */
  let isNext = false
  /** There is always an order to ring up. */
  async function choose() {
    if (!storeId() || isLookingBack() || !visible.value) return
    const open = orders.value
    const id = current.value?.id
    const same = open.find(one => one.id === id) ?? (older?.id === id ? older : undefined)
    const own =
      id || isNext ? [] : ownOrders().flatMap(known => open.find(one => one.id === known) ?? [])
    current.value = same ?? own[0]
    if (current.value) return
    await addOrder()
    if (current.value) open.push(current.value)
    if (id) toast('原收款单已付款或已删除，已新开一单')
  }
  let choosing: Promise<unknown> = Promise.resolve()
  watch(
    () => orders.state,
    state => {
      if (state === 'here') choosing = choose().catch(known)
    },
    { flush: 'sync' },
  )
  watch(day, () => {
    // What is being rung up goes on after midnight, and after a look at another day.
    older = current.value
    orders.restart()
  })
  let adding: Promise<OpenOrder> | undefined
  /** Wanted from two sides at a time, it is one order. */
  async function addOrder() {
    adding ??= storeCalls
      .post<OpenOrder>('/cashdesk/addorder', { n000067: storeId() }, { needsData: true })
      .then(({ data }) => {
        const order = withNumber(data)
        keepOwn(order.id)
        isNext = false
        return order
      })
      .finally(() => {
        adding = undefined
      })
    const before = current.value?.id
    const order = await adding
    // The cashier may have picked another one meanwhile.
    if (current.value?.id === before) current.value = order
  }
  /** Without an order the list is read again: that opens one. */
  async function hasOrder() {
    // It may be on its way. Asked for anew by each of two codes that follow fast, the first would find none.
    if (!current.value) await answered(orders)
    await choosing
    if (!current.value) {
      if (orders.state !== 'loading') orders.reload()
      await answered(orders)
      await choosing
    }
    return Boolean(current.value)
  }

  async function readOrder(n000079id: number, vipCode = '') {
    const asked = { n000079id, state: PENDING, vipCode }
    const path = '/cashdesk/listorderDetailMember'
    return (await storeCalls.post<TillOrder | null>(path, asked)).data ?? undefined
  }
  const bill = useLoad(
    async (): Promise<TillOrder | undefined> =>
      current.value && readOrder(current.value.id, member.value?.memberNo),
    undefined,
  )
  watch(
    () => current.value?.id,
    () => {
      wished.value = {}
      named.value = undefined
      bill.restart()
    },
  )
  /** Quantities on their way to the service, by goods: quick taps count on from them. */
  const wished = ref<Record<number, { sl: number }>>({})
  const lines = computed(() =>
    (bill.value?.list ?? [])
      .map(line => ({ ...line, ...wished.value[line.n000069] }))
      .filter(({ sl }) => Number(sl)),
  )
  /** Who was last on the order: the service may have no bill while it is without goods. */
  const named = ref<StoreMember>()
  const member = computed(() => (bill.value ? memberOf(bill.value) : named.value))
  /** What this till last saw on its orders: the service names only their number. */
  const seen = ref<Record<number, { amount: number; isEmpty: boolean; goods: string }>>({})
  watch(
    () => bill.value,
    order => {
      if (!order || !current.value) return
      named.value = memberOf(order)
      const goods = (order.list ?? []).map(({ name }) => name)
      const { base: amount } = tillAmounts(order, member.value)
      seen.value[current.value.id] = {
        amount,
        isEmpty: !goods.length,
        goods: goods.slice(0, 3).join('、') || '没有商品',
      }
    },
  )

  /** Another order beside those that wait, or the one that follows a paid one. */
  const open = useAction({
    mask: '',
    message: false,
    async call(former?: number) {
      await addOrder()
      if (former) pageEvents.emit('tillwenton', { former, order: current.value })
    },
    reread: orders.reload,
  })
  /** A payment may be told twice: by the till's own question and by the order's socket. */
  const finished = new Set<number>()
  function finish(id = current.value?.id) {
    if (!id || finished.has(id)) return false
    finished.add(id)
    goOn(id)
    return true
  }
  const { listen, onReturn } = useScreen()
  function goOn(paid: number) {
    if (!visible.value) return
    if (current.value?.id === paid) current.value = undefined
    isNext = true
    open(paid)
  }
  onReturn(() => {
    if (!current.value) orders.reload()
    else if (finished.has(current.value.id)) goOn(current.value.id)
  })
  listen(pageEvents, 'tillwenton', ({ former, order }: { former: number; order: OpenOrder }) => {
    if (current.value?.id !== former) return
    current.value = order
    orders.reload()
  })

  /** One change after the other: payments wait for all of them. */
  let changes: Promise<unknown> = Promise.resolve()
  let failures = 0
  function inTurn<Answer>(work: () => Promise<Answer>) {
    const answer = changes.then(work)
    changes = answer.catch(() => failures++).then(reread)
    return answer
  }
  async function change(fields: object, manners: CallSettings = {}, count = () => 0) {
    await answered(bill)
    // After a lost answer somebody has to look at what stands on the order.
    if (bill.state === 'failed') {
      toast('收款单正在重新加载，请核对后再操作')
      throw new CallError('offline', 'the bill was not known')
    }
    const before = count()
    const path = isYes(store()?.islianheshangjia) ? 'addorderdetaildazhe' : 'addorderdetail'
    try {
      return await storeCalls.post(
        `/cashdesk/${path}`,
        {
          hdid: storeId(),
          htid: '',
          uniqueCode: '',
          mobileSystemVersion: systemVersion,
          ...fields,
        },
        manners,
      )
    } catch (problem) {
      await reread()
      // It may stand on the order all the same: added again, it would be charged twice.
      if (mayBeDone(problem) && count() > before) return { msg: '加购成功' }
      throw problem
    }
  }
  /** Another till, or the member's own phone, may have settled the order meanwhile. */
  async function reread() {
    await bill.reload()
    if (!current.value || (bill.state === 'here' ? bill.value : !bill.problem)) return
    older = undefined
    await orders.reload()
    await choosing
    if (isLookingBack()) toast('收款单已付款或已删除，请重新选择')
  }
  /** Each change of the line reads the bill again: only a pause leaves time for another till. */
  let told = 0
  watch(
    () => bill.value,
    () => {
      told = Date.now()
    },
  )
  async function setLine({ n000069, sl }: TillLine, next: (held: number) => number, type: 1 | 2) {
    const wish = { sl: next(Number(wished.value[n000069]?.sl ?? sl)) }
    wished.value[n000069] = wish
    const n000079 = current.value?.id
    const sent = inTurn(async () => {
      await (Date.now() - told > 5000 ? bill.reload() : answered(bill))
      const held = bill.value?.list?.find(line => line.n000069 === n000069)?.sl
      // The bill may be that of another order by now.
      const num = current.value?.id === n000079 ? next(Number(held) || 0) : wish.sl
      return change({ n000079, n000069, num, type, state: 1 })
    }).catch(known)
    // What the bill says by then holds again.
    await changes
    if (toRaw(wished.value[n000069]) === wish) delete wished.value[n000069]
    await sent
  }
  /** What was rung up last, a new record each time. */
  const latest = ref<{ n000069: number }>()
  /** The label that was added last, and its order: scanned twice there, it is still one piece. */
  let lastLabel = ''
  function ringUp(find: () => Promise<number | string>, num: number, uniqueCode = '') {
    const n000079 = current.value?.id
    return inTurn(async () => {
      const n000069 = await find()
      // Bar codes and goods have numbers of their own.
      const rungUp = () => sum((bill.value?.list ?? []).map(({ sl }) => sl))
      const { msg } = await naming(`标品编码${n000069}`, manners =>
        change({ n000079, n000069, num, type: 2, state: 2, uniqueCode }, manners, rungUp),
      )
      toast(msg)
      latest.value = { n000069: Number(n000069) }
    })
  }
  async function addScanned(text: string, reader: 'till' | 'handheld' = 'till') {
    if (!(await hasOrder())) return toast('请先选择收款单')
    const { bianma, weight: grams, number, isweight } = goodsCode(text, reader)
    const label = number && `${current.value!.id} ${number}`
    if (isweight) {
      if (label && label === lastLabel) return toast('该商品已加购，不要重复加购')
      lastLabel = label
    }
    const find = async () => (isweight ? goodsOfPlu(bianma, storeId()) : bianma)
    try {
      await ringUp(find, isweight ? weight(grams) : 1, number)
      // Whoever scans looks at the goods.
      speak('已添加')
    } catch (problem) {
      // Only what was not added may be scanned again.
      if (isweight && lastLabel === label) lastLabel = ''
      speak('没有添加')
      known(problem)
    }
  }
  /** A number of the scales, or of the goods itself. Answers whether the scales knew it. */
  async function addTyped(code: string) {
    if (!(await hasOrder())) {
      toast('请选择收款单')
      return false
    }
    let isKnown = code.length >= 4
    const find = async () => {
      const goods = isKnown ? code : await goodsOfPlu(code, storeId())
      isKnown = true
      return goods
    }
    await ringUp(find, 1).catch(known)
    return isKnown
  }
  let removed = 0
  /** What was taken off the order may be scanned again. */
  function lower(line: TillLine, by = Number.POSITIVE_INFINITY) {
    // The next line has moved up under the same finger: a tap too many must not lower it.
    if (Date.now() - removed < 400) return
    if (Number(line.sl) <= by) removed = Date.now()
    lastLabel = ''
    return setLine(line, held => Math.max(0, held - by), 1)
  }

  function toPay() {
    if (!bill.value) return undefined
    const { base, due } = tillAmounts(bill.value, member.value)
    return `${base} ${due}`
  }

  const orderAction = (path: string, question: string) =>
    useAction({
      checks: [() => !current.value && '请先选择订单'],
      question: (doubt = '') => question + doubt,
      call(_doubt?: string) {
        const n000079id = current.value?.id
        return inTurn(() => storeCalls.post(path, { n000079id }))
      },
      done() {
        lastLabel = ''
        return changes
      },
    })
  const remove = useAction({
    /** `doubt`: what may have been paid for it. */
    async question({ id, code }, doubt) {
      // Another till may be ringing it up: unread, it would look like an empty one.
      const order = await readOrder(id)
      const goods = firstNames((order?.list ?? []).map(({ name }) => name))
      return confirm(`是否删除挂单${code}${goods && `\n${goods}`}${doubt}`)
    },
    call: ({ id }: OpenOrder, _doubt: string) =>
      storeCalls.post('/shop/deleteN0079', { n000079id: id, state: PENDING }),
    done(_, { id }) {
      if (current.value?.id !== id) return
      lastLabel = ''
      current.value = undefined
    },
    reread: orders.reload,
  })
  const setMember = useAction({
    async call(found: StoreMember | undefined, operateid = '') {
      // Who shows their code first of all may be faster than their order.
      await hasOrder()
      // The next customer's order may be open once the lines before this have been sent.
      const n000079id = current.value?.id
      return inTurn(async () => {
        const reply = await storeCalls.post(
          '/cashdesk/cashdeskFindMemberUpdate',
          { n000079id, vipid: found?.n15137id ?? -1, merchantId: store()?.shopid },
          { headers: { operateid } },
        )
        // The bill is read again under their number, not under that of whoever was there before.
        if (current.value?.id === n000079id) {
          named.value = found
          if (bill.value)
            Object.assign(bill.value, { vipid: found?.n15137id ?? -1, vipInfoVo: found })
        }
        return reply
      })
    },
    done: () => changes,
  })

  return reactive({
    day,
    keys,
    orders,
    pick,
    current,
    bill,
    lines,
    member,
    latest,
    seen,
    open,
    finish,
    /** All changes have reached the service, and the bill is theirs. One that fails now has not been seen to. */
    async settled() {
      const before = failures
      await changes
      await hasOrder()
      const shown = toPay()
      await reread()
      if (bill.state !== 'here' || !bill.value || failures > before) return false
      // Another till may have rung something up there: nobody has agreed to that.
      const isSame = !shown || shown === toPay()
      if (!isSame) toast('金额有变动，请核对后再收款')
      return isSame
    },
    add: (line: TillLine) => setLine(line, held => (held < 1 ? 1 : sum([held, 1])), 2),
    /** What was weighed goes as a whole. */
    less: (line: TillLine) => lower(line, isWeighed(line) ? undefined : 1),
    type(line: TillLine, text: string) {
      // An emptied field is no 0: its goods would leave unpaid.
      if (!text.trim()) return
      if (!(Number(text) >= 0)) return toast('请输入正确的数量')
      if (!isWeighed(line) && text.includes('.')) return toast('商品数量不能输入小数')
      if (!Number(text)) lastLabel = ''
      return setLine(line, () => Number(text), 2)
    },
    drop: (line: TillLine) => lower(line),
    addScanned,
    addTyped,
    clear: orderAction('/shop/delete', '确定要清空订单吗？'),
    revoke: orderAction('shop/weiJieSauan', '是否撤销该订单?'),
    remove,
    setMember,
  })
}
export type Till = ReturnType<typeof useTill>

/** The user has read it already. */
function known(problem: unknown) {
  if (!(problem instanceof CallError)) throw problem
}
