import { money } from '@/common/amount'
import { confirm, masked, toast } from '@/common/feedback'
import { patiently } from '@/common/patiently'
import { storeService } from '@/common/requests'
import { spaced } from '@/common/spaced'

/** So many portions of one goods of an order. */
interface LineToCancel {
  orderId: string | number
  orderDetailId: string | number
  quxiaofenshu: string | number
  /** Store orders say who cancels: 1 the buyer, 2 the store. */
  type?: 1 | 2
}

interface CancelQuote {
  /** What comes back; below 0, the buyer would owe it. */
  yaotuijine: number
  cpmc: string
  /** 101: a gift goes with the line. */
  isQuxiaoZengpin?: string | number
}

/** Orders of the self-service stores have calls of their own. */
const paths = {
  order: ['SingleProductCancel_AskInfo', 'SingleProductCancel'],
  store: ['SingleProductCancel_AskInfo_tyd', 'SingleProductCancelNew_tyd'],
} as const

export async function askCancel(line: LineToCancel, kind: keyof typeof paths = 'order') {
  const path = `/orderdetail/${paths[kind][0]}`
  const { yaotuijine, cpmc, isQuxiaoZengpin } = await patiently(() =>
    storeService.form(path, { ...line }),
  )
  return { yaotuijine, cpmc, isQuxiaoZengpin } as CancelQuote
}

/** Without an answer a part may have gone back: `once` names it, so that the next try asks first. */
export const sendCancel = (line: LineToCancel, kind: keyof typeof paths = 'order', once?: string) =>
  storeService.form(
    `/orderdetail/${paths[kind][1]}`,
    { ...line },
    { mask: '取消中...', offline: '没有收到退款结果，请先核对订单', once },
  )

/** The usual word, 取消, would read as the answer that cancels the order. */
export const KEEP = '不取消'

export const owes = ({ yaotuijine, cpmc }: CancelQuote) =>
  Number(yaotuijine) < 0 && `取消${cpmc}产品，还需向平台支付${-yaotuijine}元，建议操作取消整笔订单`

interface NamedLine {
  n15071C1: string | number
  productName: string
  status?: string
}

/** Whether a goods is sold only along with a bucket of water: its deposit, carrying it upstairs. By name only. */
export const goesAlong = (name?: string) => /桶押金|爬楼/.test(name ?? '')

/** What was paid for buckets stays in the order when they are cancelled. */
function staysBehind(cancelled: string | number, lines: NamedLine[]) {
  if (lines.some(line => line.n15071C1 === cancelled && goesAlong(line.productName))) return ''
  const names = lines
    .filter(({ productName, status }) => goesAlong(productName) && status !== '已退款')
    .map(({ productName }) => productName)
  return names.length ? `\n不含${names.join('、')}，不再需要的请另外取消。` : ''
}

/**
 * Quotes what comes back for one goods of an order, asks, and cancels it; `reload` reads the order again,
 * also after a refusal, since the order may no longer be what the screen shows.
 */
export async function cancelLine(
  line: LineToCancel,
  {
    kind,
    size,
    lines,
    reload,
  }: {
    kind?: keyof typeof paths
    /** Tells two lines of the same goods apart. */
    size?: string
    /** All of the order. */
    lines?: NamedLine[] | null
    reload(): unknown
  },
) {
  const quote = await askCancel(line, kind).catch(problem => {
    void reload()
    throw problem
  })
  const debt = owes(quote)
  if (debt) return toast(debt, 4000)
  const { yaotuijine, cpmc, isQuxiaoZengpin } = quote
  const name = spaced(cpmc, size)
  const title =
    Number(isQuxiaoZengpin) === 101 ? '取消订单该订单赠品也会取消' : '是否确认取消该商品'
  // All portions go, also where somebody wants one less.
  const portions = Number(line.quxiaofenshu) === 1 ? '' : ` ×${Number(line.quxiaofenshu)}`
  const question = `${name}${portions}，退款${money(yaotuijine)}元${staysBehind(line.orderDetailId, lines ?? [])}`
  if (!(await confirm(question, { title, cancel: KEEP }))) return
  const once = `订单 ${line.orderId} 退${name}`
  const { msg } = await masked('加载中', () => sendCancel(line, kind, once)).finally(
    () => void reload(),
  )
  toast(msg)
}
