import { baseImgUrl, goodsRoot, url_2 } from '@/common/config'
import { drawPicture } from '@/common/drawPicture'
import { masked, toast } from '@/common/feedback'
import type { Query } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { isRefusal, storeService, tell } from '@/common/requests'
import { webLink, wechatLeave } from '@/common/sharing'
import { upload } from '@/common/upload'
import { type ShareCard, share } from '@/platform/share'
import { session } from '@/state/session'
import type { GoodsSpec, Mode } from '../goods'
import { type AllOrderDetail, type AllOrderDetailLine, lineLink, linePrices } from '../orderDetail'
import { keysOf, type OrderEntry } from '../orderEntries'
import { priceLines, type priceText } from './prices'

/** Invites to the category page; `cutOff` is until when members order for tomorrow. */
export async function shareCategories(hyid: string, mode: Mode, cutOff = '') {
  const forMembers = mode === '生鲜'
  const title = forMembers ? 'Velmora买菜' : 'Velmora进货'
  const until = forMembers && cutOff ? `${cutOff}前` : ''
  const picture = await uploadCard(forMembers ? '🥬' : '📦', title)
  if (!picture) return toast('生成分享链接失败,请稍后再试')
  return share({
    title,
    text: `来${title},便宜不止一点点哦,今天${until}下单,次日达呦~`,
    link: webLink('/pages/pinlei/fenlei2', { hyid, name: mode, isShare: 100 }),
    picture,
  })
}

interface GoodsShareInfo {
  /** By this the buyer's order is credited to whoever shared; not everyone has one. */
  vipId?: string | number
}

/** The platform's own picture, for goods without one. */
const NO_PICTURE = 'gys/2025/1/1882347207107051520.png'

/** A goods with its prices to pass on; whoever opens the link finds this spec chosen. */
export async function goodsCard(
  goods: GoodsSpec,
  {
    address = '/pages/index/shangpinxiangqing',
    hyid,
    mode,
    text,
    query,
    quiet,
  }: {
    /** The page of the goods, and what it wants to know beside the usual. */
    address?: string
    query?: Query
    hyid: string
    mode: Mode
    text: ReturnType<typeof priceText>
    /** Nobody has asked for it yet. */
    quiet?: boolean
  },
) {
  const { mcid, cphtid, mcname, img } = goods
  const ask = () =>
    storeService.post<GoodsShareInfo | null>(
      '/web/getShareMsg',
      { id: cphtid, url: url_2 },
      {
        send: 'query',
        unsaid: ['重复操作'],
        ...(quiet && { refused: false, offline: false }),
      },
    )
  const { data } = await (quiet ? patiently(ask) : masked('加载中', () => patiently(ask)))
  const picture = baseImgUrl + (img || NO_PICTURE)
  const link = {
    mcid,
    hyid,
    titleName: mode,
    ccno: session.info.ccno,
    cphtid,
    ...(data?.vipId && { vipId: data.vipId }),
    img: picture,
    mcname,
    ...query,
  }
  return {
    title: mcname,
    text: priceLines(text),
    link: webLink(address, link, goodsRoot),
    picture,
  } satisfies ShareCard
}

export const shareGoods = async (...goods: Parameters<typeof goodsCard>) =>
  share(await goodsCard(...goods))

const counted: Record<string, string> = { 3: '间服务', 4: '种服务' }

/** Shows friends an order, from which they can buy the same; its entry tells whether several shops deliver it. */
export async function shareOrder(
  { orderId, tradeId, productNum }: AllOrderDetail['orderMessageVo'],
  entry: OrderEntry,
) {
  const { ddhzid, mixed } = keysOf(entry)
  const vipId = await ownShareId()
  const picture = await uploadCard('🧾', '订单分享')
  if (!picture) return toast('生成分享链接失败,请稍后再试')
  return share({
    title: '订单分享',
    text: `我在Velmora买了${productNum ?? 0}${counted[tradeId] ?? '件超值好物'},快来围观吧~`,
    link: webLink(
      '/pages/myOrders/shareFriend',
      { orderId, ddhzid, ...(vipId && { vipId }), ...(mixed && { mixed: 1 }) },
      goodsRoot,
    ),
    picture,
  })
}

/** One goods of an order as a card with its prices. */
export async function lineCard(line: AllOrderDetailLine, order: AllOrderDetail['orderMessageVo']) {
  const { address, query } = lineLink(line, order.tradeId, await ownShareId())
  return {
    title: line.productName,
    text: priceLines(linePrices(line, order)),
    link: webLink(address, query, goodsRoot),
    picture: baseImgUrl + (line.img ?? ''),
  } satisfies ShareCard
}

/**
 * By this an order is credited to whoever recommended it; not everyone has one. Without an answer nothing is shared:
 * what friends buy would count for nobody.
 */
async function ownShareId() {
  try {
    const leave = await masked('请稍后...', () => wechatLeave())
    return (leave as GoodsShareInfo | null)?.vipId
  } catch (problem) {
    if (!isRefusal(problem)) throw problem
    tell(problem)
    return undefined
  }
}

/** Draws a link card's picture, a sign and a title on tinted ground; answers the address where it is kept. */
export const uploadCard = (sign: string, title: string) =>
  masked('请稍后...', async () => {
    const drawn = await drawPicture(750, 700, pen => {
      pen.fillStyle = '#e5f4ec'
      pen.fillRect(46, 60, 660, 570)
      pen.fillStyle = '#17211c'
      pen.font = '220px sans-serif'
      pen.fillText(sign, 375, 370)
      pen.font = '600 64px sans-serif'
      pen.fillText(title, 375, 520)
    })
    return drawn && baseImgUrl + (await upload(drawn, 'message'))
  })
