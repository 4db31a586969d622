import { computed, reactive, ref, watch } from 'vue'
import { times } from '@/common/amount'
import { systemVersion } from '@/common/config'
import { toast } from '@/common/feedback'
import { goodsCode, scannedText } from '@/common/goodsCode'
import type { OfflineStore } from '@/common/offlineStores'
import { CallError, storeCalls } from '@/common/requests'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import { memberOf, type StoreMember, type TillLine, type TillOrder } from './till'

interface OpenOrder {
  id: number
  code: string
}
export const PENDING = '30255'
export const gramsToJin = (grams: number | string, decimals = 3) =>
  Number(times(grams, 0.002).toFixed(decimals))

/** The orders that a cashier of a store keeps open, and the one that is being rung up. */
export function useTill(store: () => OfflineStore | undefined) {
  const current = ref<OpenOrder>()
  const storeId = () => store()?.offlineStoreId

  const orders = useLoad(async () => {
    if (!storeId()) return []
    const { data } = await storeCalls.post<OpenOrder[] | null>('/cashdesk/listorder', {
      keys: '',
      n000067: storeId(),
      pageNum: 1,
      pageSize: 2000,
      riqi: '',
      state: PENDING,
    })
    const open = data ?? []
    current.value = open.find(({ id }) => id === current.value?.id) ?? open[0]
    // There is always an order to ring up.
    if (!current.value) await addOrder()
    return current.value && !open.length ? [current.value] : open
  }, [])
  async function addOrder() {
    const { data } = await storeCalls.post<OpenOrder>('/cashdesk/addorder', { n000067: storeId() })
    current.value = data
  }

  const bill = useLoad<TillOrder | undefined>(async () => {
    if (!current.value) return undefined
    const { data } = await storeCalls.post<TillOrder | null>('/cashdesk/listorderDetailMember', {
      n000079id: current.value.id,
      state: PENDING,
      vipCode: '',
    })
    return data ?? undefined
  }, undefined)
  watch(() => current.value?.id, bill.restart)
  const lines = computed(() => bill.value?.list ?? [])
  const member = computed(() => memberOf(bill.value))

  /** Another order beside those that wait. */
  const open = useAction({
    mask: '',
    message: false,
    async call() {
      await addOrder()
      await orders.reload()
    },
  })
  /** A payment may be told twice: by the till's own question and by the order's socket. */
  const finished = new Set<number>()
  function finish(id = current.value?.id) {
    if (!id || finished.has(id)) return false
    finished.add(id)
    if (current.value?.id === id) current.value = undefined
    open()
    return true
  }

  // Lines. One change after the other: payments wait for all of them.
  let changes: Promise<unknown> = Promise.resolve()
  function change(fields: object) {
    const path =
      Number(store()?.islianheshangjia) === 100 ? 'addorderdetaildazhe' : 'addorderdetail'
    const sent = changes.then(() =>
      storeCalls.post(`/cashdesk/${path}`, {
        n000079: current.value!.id,
        hdid: storeId(),
        htid: '',
        uniqueCode: '',
        mobileSystemVersion: systemVersion,
        ...fields,
      }),
    )
    changes = sent.catch(() => undefined).then(bill.reload)
    return sent
  }
  const setLine = ({ n000069 }: TillLine, num: number, type: 1 | 2) =>
    change({ n000069, num, type, state: 1 }).catch(known)
  const addGoods = async (n000069: number | string, num: number, uniqueCode = '') => {
    const { msg } = await change({ n000069, num, type: 2, state: 2, uniqueCode })
    toast(msg)
  }
  const findPlu = async (code: string) => {
    const { data } = await storeCalls.post<number>('/cashdesk/findcode', {
      code,
      n000067: storeId(),
    })
    return data
  }

  /** The label that was added last: scanned twice, it is still one piece. */
  let lastLabel = ''
  async function addScanned(text: string, reader: 'till' | 'handheld' = 'till') {
    if (!current.value) return toast('请先选择收款单')
    const { bianma, weight, number, isweight } = goodsCode(scannedText(text), reader)
    try {
      if (!isweight) return await addGoods(bianma, 1, number)
      const goods = await findPlu(bianma)
      if (number && number === lastLabel) return toast('该商品已加购，不要重复加购')
      lastLabel = number
      await addGoods(goods, gramsToJin(weight), number)
    } catch (problem) {
      lastLabel = ''
      known(problem)
    }
  }
  /** A number of the scales, or of the goods itself. */
  const addTyped = useAction({
    checks: [(code: string) => !code && '请输入商品编码', () => !current.value && '请选择收款单'],
    mask: '',
    async call(code) {
      await addGoods(code.length < 4 ? await findPlu(code) : code, 1)
    },
  })
  function less(line: TillLine) {
    lastLabel = ''
    const whole = Number(line.iscz) === 100
    return setLine(line, whole ? 0 : Math.max(0, Number(line.sl) - 1), 1)
  }

  const orderAction = (path: string, question: string) =>
    useAction({
      checks: [() => !current.value && '请先选择订单'],
      question,
      call: () => storeCalls.post(path, { n000079id: current.value!.id }),
      done() {
        lastLabel = ''
        return bill.reload()
      },
    })
  const remove = useAction({
    question: ({ code }: OpenOrder) => `是否删除挂单${code}`,
    call: ({ id }) => storeCalls.post('/shop/deleteN0079', { n000079id: id, state: PENDING }),
    done(_, { id }) {
      if (current.value?.id === id) current.value = undefined
      return orders.reload()
    },
  })
  const setMember = useAction({
    call: (found: StoreMember | undefined, operateid = '') =>
      storeCalls.post(
        '/cashdesk/cashdeskFindMemberUpdate',
        {
          n000079id: current.value!.id,
          vipid: found?.n15137id ?? -1,
          merchantId: store()?.shopid,
        },
        { headers: { operateid } },
      ),
    done: bill.reload,
  })

  return reactive({
    orders,
    current,
    bill,
    lines,
    member,
    open,
    finish,
    /** All changes have reached the service, and the bill is theirs. */
    async settled() {
      await changes
      if (bill.state !== 'here') await bill.reload()
      return bill.state === 'here'
    },
    add: (line: TillLine) => setLine(line, Math.floor(Number(line.sl)) + 1, 2),
    less,
    type: (line: TillLine, text: string) =>
      Number(text) >= 0 ? setLine(line, Number(text), 2) : toast('请输入正确的数量'),
    drop: (line: TillLine) => setLine(line, 0, 1),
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
