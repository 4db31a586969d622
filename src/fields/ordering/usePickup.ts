import { type Ref, ref } from 'vue'
import { confirm } from '@/common/feedback'
import { storeService } from '@/common/requests'
import { useAction } from '@/components/useAction'

/** By what the goods of a paid order are handed over. */
export interface PickupCode {
  pickupAddress?: string
  /** What the code holds. */
  qrcode?: string | number
  /** To be read aloud, where there is one. */
  pickupCode?: string | number
  offlineStoreId?: string | number
}

interface Keys {
  orderId: string | number
  /** The industry. */
  tradeId: string | number
  merchantId?: string | number
  /** The self-service store of fresh produce. */
  storeId?: string | number
}

/** The code of a paid order, and its end by the buyer's own hand. */
export function usePickup(order: () => Keys | undefined, done: () => unknown) {
  const code: Ref<PickupCode | undefined> = ref()

  /** Starts empty: the code of another order would hand over the wrong goods. */
  async function load() {
    code.value = undefined
    const asked = order()
    if (!asked) return
    const { data } = await storeService.get<PickupCode | null>(
      'offline/generateQRcode',
      { orderId: asked.orderId },
      { refused: false, offline: false },
    )
    if (order()?.orderId === asked.orderId) code.value = data ?? undefined
  }

  const zixingHexiao = useAction({
    mask: '请稍后...',
    question: () => confirm('请确认商品已经拿到。确认后不能撤回。', { title: '确认取货？' }),
    async call() {
      const { orderId, tradeId, merchantId, storeId } = order()!
      const offlineStoreId = code.value?.offlineStoreId || storeId
      return Number(tradeId) === 1
        ? storeService.post('/offline/worker/delivery', { offlineStoreId, htid: -1, orderId })
        : storeService.form('eating/merchant/verify', { merchantId, orderId })
    },
    done,
  })

  return { code, load, zixingHexiao }
}
