import { ensureSignedIn } from '@/common/ensureSignedIn'
import { masked, toast } from '@/common/feedback'
import { openPage, type Query, topPage } from '@/common/navigation'
import { patiently } from '@/common/patiently'
import { memberService } from '@/common/requests'

interface ShopGroup {
  groupId: string | number
  groupName: string
  number: number
  phone: string
}

/** Opens the chat with a shop's service staff; `query` is what the chat page is told beside it. */
export async function openShopChat(shid: string | number, query: Query = {}) {
  if (!ensureSignedIn()) return
  const page = topPage.value
  const ask = () => memberService.post<ShopGroup | undefined>('groupchat/build', { gysid: shid })
  // Who has just left the chat may want to say one more thing.
  const { data } = await masked('加载中', () => patiently(ask))
  // Whoever has gone back meanwhile is left alone.
  if (topPage.value !== page) return
  if (!data) return toast('暂时联系不上这家店铺')
  return openPage('/pages/xiaoxi2/liaotian', {
    mingcheng: data.groupName,
    groupId: data.groupId,
    num: data.number,
    merchantId: shid,
    groupMemberType: 2,
    tel: data.phone,
    ...query,
  })
}
