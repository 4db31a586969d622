import { eventBus } from '@/common/events'
import { storeService } from '@/common/requests'
import { type CheckoutSummary, shopCart, useCart, withMarks } from '@/fields/ordering'

/** The lines of one shop as their service sends them. */
interface SentGroup {
  shid?: number
  shname?: string
  fullReductions?: string[] | null
  // biome-ignore lint/suspicious/noExplicitAny: `withMarks` reads what it needs.
  data?: any[] | null
}

/** The cart that every shop but those of fresh produce keeps for itself. */
export const useShopCart = (
  shid: string,
  hyid: string,
  couponIds: () => object = () => ({ yhjid: '', mjjid_hd: '', hbjid_hd: '', manjianzw_hd: '' }),
) =>
  useCart({
    name: `${hyid} ${shid}`,
    async read() {
      const { data } = await storeService.post<SentGroup[] | null>(
        'web/cartListNew',
        { shid, hyid },
        { unsaid: ['重复'] },
      )
      const groups = (data ?? []).map(({ shid: merchantId = Number(shid), ...group }) => ({
        ...withMarks({
          merchantId,
          merchant: group.shname ?? '',
          product: (group.data ?? []).map(line => ({
            ...line,
            norms: line.norms ?? line.daguige,
          })),
        }),
        offers: (group.fullReductions ?? []).filter(Boolean),
      }))
      return [{ title: '', groups }]
    },
    async sum(gwcmxids) {
      const { data } = await storeService.post<CheckoutSummary>(
        'web/huizongjine',
        { gwcmxids, ...couponIds() },
        { refused: false, offline: false },
      )
      return data
    },
    async remove(ggids) {
      await storeService.form('shopping/addCart', { ggids, sl: 0 })
      eventBus.emit('new-gwuchenum')
    },
    profile: () => shopCart(shid, hyid),
  })
