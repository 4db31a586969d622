import { reactive } from 'vue'
import { weight } from '@/common/amount'
import { pageEvents } from '@/common/events'
import { toast } from '@/common/feedback'
import { goodsCode, type ScanMessage, scannedText } from '@/common/goodsCode'
import { CallError, isRefusal, reportCalls, storeCalls } from '@/common/requests'
import type { StoreChoice } from '@/state/session'
import { goodsOfPlu } from './scales'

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

  async function take({ bianma, weight: grams, number, isweight }: ScanMessage) {
    try {
      if (!isweight) return await add(bianma, 1, number)
      const goods = await goodsOfPlu(bianma, place.communityId)
      if (number && number === lastLabel) return toast('已加购，如果需多买，请取商品一一扫码')
      lastLabel = number
      await add(goods, weight(grams, 2), number)
    } catch (problem) {
      if (!(problem instanceof CallError)) throw problem
      // What was refused may be tried again.
      if (isRefusal(problem)) lastLabel = ''
    }
  }
  /** The customer has put the phone away and begins anew. */
  const restart = () => {
    lastLabel = ''
  }
  return { place, take, restart, scan: (text: string) => take(goodsCode(scannedText(text))) }
}
