import { application } from '@/app/application'
import { openPage, type Query } from '@/common/navigation'
import { memberService } from '@/common/requests'
import type { OrderCard } from './records'

type ChatQuery = Record<string, string | undefined>

/** Notices about a chat open it with links that lead nowhere. */
const isClosed = ({ ids }: ChatQuery) => Number(ids) === 2

async function openLightly(address: string, query: Query) {
  await openPage(address, query)
  application.tbaStyleLightackGround()
}

/** The front of the shop that the chat is with. */
export function openShopOf(chat: ChatQuery, titled: boolean) {
  const { merchantId: shid, hyid, titleName } = chat
  if (isClosed(chat)) return
  if (hyid && Number(hyid) !== 1)
    return openLightly('/pages/dinedianpuIndex/dianpuIndex', { shid, hyid })
  return openLightly('/pages/jinhuodan/dianpuIndex', {
    shid,
    hyid,
    ...(titled ? { titleName } : {}),
  })
}

/** The after-sales case of a card, as whoever looks at it handles it. */
export async function openAfterSales(chat: ChatQuery, { orderId, shouhouid, state }: OrderCard) {
  if (isClosed(chat)) return
  const kind = Number(chat.groupMemberType)
  if (kind === 2) return openLightly('/pages/index/shouhoufuwu', { type: state })
  if (kind === 3) return openLightly('/pages/index/shanghushouhou', { type: state })
  if (kind !== 1) return
  const { data } = await memberService.post<Record<string, unknown> | null>(
    'message/AftersaleDetailMessage',
    { ddid: orderId, shouhouid },
  )
  const page = { 101: 'shouhou2', 100: 'shouhou3' }[Number(state)]
  if (page) openLightly(`/pages/index/${page}`, { params: { ...data, open_type: 1 } })
}
