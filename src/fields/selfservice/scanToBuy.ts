import { reactive } from 'vue'
import { pageEvents } from '@/common/events'
import { toast } from '@/common/feedback'
import { goodsCode, type ScanMessage, scannedText } from '@/common/goodsCode'
import { CallError, reportCalls, storeCalls } from '@/common/requests'
import type { StoreChoice } from '@/state/session'
import { gramsToJin } from './useTill'

/** The service says so of goods that another store sells. */
const ELSEWHERE = 230

/** Puts scanned goods into the cart of the store that the customer stands in. */
export function useScanToBuy(store: StoreChoice, changed: () => unknown) {
  const place = reactive({ ...store })
  /** The label that was added last: scanned twice, it is still one piece. */
  let lastLabel = ''

  async function add(goods: string | number, num: number, qrcode: string) {
    const reply = await storeCalls.post<{
      n000067id: number
      shopName: string
      dizhi: string
      shopid: number
    } | null>(
      '/shop/addcartShop2',
      {
        hdid: place.communityId,
        n000069: String(goods).split(',')[0],
        num,
        type: 2,
        qrcode,
      },
      { success: ({ code }) => [200, ELSEWHERE].includes(Number(code)), stays: 3500 },
    )
    if (Number(reply.code) === 200) {
      toast('加购成功')
      return changed()
    }
    // They are in another store, and so is the customer.
    const { n000067id, shopName, dizhi, shopid } = reply.data!
    await reportCalls.post(
      'offline/switch/offlineStoreSelected',
      { offlineStoreId: n000067id },
      { send: 'query' },
    )
    Object.assign(place, {
      communityId: n000067id,
      communityName: shopName,
      communityAddress: dizhi,
      shopid,
    })
    lastLabel = ''
    pageEvents.emit('go-to-id', n000067id)
    return add(goods, num, qrcode)
  }

  async function take({ bianma, weight, number, isweight }: ScanMessage) {
    try {
      if (!isweight) return await add(bianma, 1, number)
      const { data: goods } = await storeCalls.post<number>(
        '/cashdesk/findcode',
        { code: bianma, n000067: place.communityId },
        { stays: 3500 },
      )
      if (number && number === lastLabel) return toast('已加购，如果需多买，请取商品一一扫码')
      lastLabel = number
      await add(goods, gramsToJin(weight, 2), number)
    } catch (problem) {
      if (!(problem instanceof CallError)) throw problem
    }
  }
  return { place, take, scan: (text: string) => take(goodsCode(scannedText(text))) }
}
