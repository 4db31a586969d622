import { application } from '@/app/application'
import { masked } from '@/common/feedback'
import { FRESH, openGoods } from '@/common/industries'
import { openPage, type Query } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { memberService, reportService } from '@/common/requests'
import { openMerchant } from '@/fields/home'
import type { GoodsCard, OrderCard } from './records'

type ChatQuery = Record<string, string | undefined>

/** Notices about a chat open it with links that lead nowhere. */
const isClosed = ({ ids }: ChatQuery) => Number(ids) === 2

async function openLightly(address: string, query: Query) {
  await openPage(address, query)
  application.tbaStyleLightackGround()
}

interface Merchant {
  merchantId: string | number
  tradeId: string | number
}

/** Who has come from an order knows the shop, but not its industry: the search does. */
async function findIndustry({ merchantId, mingcheng: keyword }: ChatQuery) {
  if (!merchantId || !keyword) return undefined
  const ask = () =>
    reportService.post<{ merchant?: Merchant[] } | null>('/allOrder/search', {
      keyword,
      latitude: '',
      longitude: '',
      pageNum: 1,
      pageSize: 20,
    })
  const { data } = await masked('加载中', () => patiently(ask))
  return data?.merchant?.find(found => String(found.merchantId) === merchantId)?.tradeId
}

/** The front of the shop that the chat is with. */
export async function openShopOf(chat: ChatQuery, titled: boolean) {
  const { merchantId: shid, titleName } = chat
  if (isClosed(chat)) return
  const hyid = chat.hyid || (await findIndustry(chat))
  if (shid && hyid && Number(hyid) !== FRESH) {
    await openMerchant({ merchantId: shid, tradeId: hyid })
    return application.tbaStyleLightackGround()
  }
  return openLightly('/pages/jinhuodan/dianpuIndex', {
    shid,
    hyid,
    ...(titled ? { titleName } : {}),
  })
}

/** The goods of a card, which whoever gets it may want to order. */
export const openGoodsCard = (chat: ChatQuery, { mcid, hyid }: GoodsCard) =>
  isClosed(chat) || !mcid || openGoods({ mcid, hyid: hyid || chat.hyid || FRESH })

/** The order of a card, or its after-sales case as whoever looks at it handles it. */
export async function openOrderCard(chat: ChatQuery, { orderId, shouhouid, state }: OrderCard) {
  if (isClosed(chat)) return
  const kind = Number(chat.groupMemberType)
  if (!shouhouid)
    return openPage('/pages/index/tuisongdingdan', {
      rid: orderId,
      own: kind === 2 ? 1 : undefined,
    })
  if (kind === 2) return openLightly('/pages/index/shouhoufuwu', { type: state, ddid: orderId })
  if (kind === 3) return openLightly('/pages/index/shanghushouhou', { type: state })
  if (kind !== 1) return
  const ask = () =>
    memberService.post<Record<string, unknown> | null>(
      'message/AftersaleDetailMessage',
      { ddid: orderId, shouhouid },
      { needsData: true },
    )
  // The same card may be opened again at once.
  const { data } = await masked('加载中', () => patiently(ask))
  const page = { 101: 'shouhou2', 100: 'shouhou3' }[Number(state)]
  if (page) openLightly(`/pages/index/${page}`, { params: { ...data, open_type: 1 } })
}
