import { reactive } from 'vue'
import { sum, weight } from '@/common/amount'
import { pageEvents } from '@/common/events'
import { masked, toast } from '@/common/feedback'
import { goodsCode, type ScanMessage } from '@/common/goodsCode'
import { offlineStoreSelected } from '@/common/offlineStores'
import { storeToBuyAt } from '@/common/ownStore'
import { CallError, inWords, mayBeDone, storeCalls, tell } from '@/common/requests'
import { sending } from '@/components/useFresh'
import { answered } from '@/components/useLoad'
import type { StoreChoice } from '@/state/session'
import { goodsOfPlu } from '../scales'
import { useStoreCart } from './storeCart'

/** The service says so of goods that another store sells. */
const ELSEWHERE = 230

/** Puts scanned goods into the cart of the store that the customer stands in. */
export function useScanToBuy(store: StoreChoice) {
  const place = reactive({ ...store })
  const cart = useStoreCart(() => place, { scanned: true })
  /** Lines don't tell the bar codes of their goods, and each label may have one of its own. */
  const count = () => sum(cart.lines.map(({ sl }) => sl))
  /** The label that was added last: scanned twice, it is still one piece. */
  let lastLabel = ''

  async function add(goods: string, num: number, qrcode: string) {
    const former = place.communityId
    // Pages beneath show the cart, and the store that it may have switched to.
    await sending(() => send(goods, num, qrcode))
    // What was scanned before lies in the former store's cart, and is no longer on the screen.
    if (former && String(former) !== String(place.communityId))
      toast(`加购成功，已换到${place.communityName}的购物车`, 4000)
    else toast('加购成功')
    cart.days.reload()
  }
  async function send(goods: string, num: number, qrcode: string): Promise<unknown> {
    const before = count()
    const reply = await storeCalls
      .post<{
        n000067id: number
        shopName: string
        dizhi: string
        shopid: number
      } | null>(
        '/shop/addcartShop2',
        {
          hdid: place.communityId,
          n000069: goods,
          num,
          type: 2,
          qrcode,
        },
        { success: ({ code }) => [200, ELSEWHERE].includes(Number(code)), stays: 3500 },
      )
      .catch(async problem => {
        if (!mayBeDone(problem)) throw problem
        // It may lie in the cart although no answer came: scanned again, it would be bought twice.
        await cart.days.reload()
        if (cart.days.state === 'failed')
          throw inWords(problem, '没有收到加购结果，请核对购物车后再扫码', 4000)
        if (count() <= before) throw problem
      })
    if (!reply || Number(reply.code) === 200) return
    // They are in another store, and so is the customer.
    const { n000067id, shopName, dizhi, shopid } = reply.data!
    await offlineStoreSelected({ offlineStoreId: n000067id, offlineStoreName: shopName })
    // Only the store's own record says how it is paid. Without it the goods stay out, to be scanned again.
    const chosen = await storeToBuyAt()
    const isKnown = String(chosen.communityId) === String(n000067id)
    Object.assign(place, {
      isdazhe: isKnown ? chosen.isdazhe : place.isdazhe,
      communityId: n000067id,
      communityName: shopName,
      communityAddress: dizhi,
      shopid,
    })
    lastLabel = ''
    pageEvents.emit('go-to-id', n000067id)
    await cart.days.restart()
    return send(goods, num, qrcode)
  }

  async function buy({ bianma, weight: grams, number, isweight }: ScanMessage) {
    await answered(cart.days)
    if (cart.days.state === 'failed') {
      cart.days.reload()
      return toast('购物车正在重新加载，请核对后再扫码')
    }
    const former = lastLabel
    try {
      const found = isweight ? await goodsOfPlu(bianma, place.communityId) : bianma
      if (isweight) {
        if (number && number === lastLabel) return toast('已加购，如果需多买，请取商品一一扫码')
        lastLabel = number
      }
      await add(String(found).split(',')[0]!, isweight ? weight(grams, 2) : 1, number)
    } catch (problem) {
      if (!(problem instanceof CallError)) throw problem
      tell(problem)
      // Only what was not added may be scanned again.
      lastLabel = former
    }
  }
  /** Whoever goes on to pay meanwhile would leave without having paid this one. */
  const take = (message: ScanMessage) => masked('请稍后...', () => buy(message), true)
  /** The customer has put the phone away and begins anew. */
  const restart = () => {
    lastLabel = ''
  }
  return { place, cart, take, restart, scan: (text: string) => take(goodsCode(text)) }
}
