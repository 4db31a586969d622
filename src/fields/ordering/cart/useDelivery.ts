import { reactive, ref } from 'vue'
import { patiently } from '@/common/patiently'
import { today } from '@/common/period'
import { type CallSettings, reportService, storeService } from '@/common/requests'
import { toldApart } from '@/common/toldApart'
import { useAction } from '@/components/useAction'
import { useLoad } from '@/components/useLoad'
import type { Seen } from '../payment/seen'

/** Where and when the buyer's goods arrive. */
interface CartDeliveryInfo {
  dzms: string
  pstime: string
  pstime_ID: number | string
  /** Where they are put down. */
  cfwz: string
  vipid: number | string
  /** The buyer's self-service store. */
  n000067: number | string
}

export interface PermittedStore {
  communityId: number | string
  communityName: string
}

export async function findStores(keyword: string) {
  const ask = () =>
    reportService.post<PermittedStore[] | null>(
      'experienceStoreList/getExperienceStoreList',
      { keyword },
      { refused: false, offline: false },
    )
  return toldApart((await patiently(ask)).data ?? [], 'communityName', 'communityId')
}

/** The delivery slot of the buyer, where an order needs nothing else to be delivered. */
export async function deliverySlot(settings: CallSettings = { refused: false }) {
  const ask = () =>
    storeService.get<Partial<CartDeliveryInfo> | null>('shopping/gwcdzmsg', {}, settings)
  return (await patiently(ask)).data?.pstime_ID
}
export const useDeliverySlot = () =>
  useLoad(() => deliverySlot({ refused: false, offline: false }), undefined)

/**
 * The delivery facts of a cart and the self-service store that it belongs to; unless `wanted`, nobody asks for
 * them yet.
 */
export function useDelivery(wanted = () => true) {
  /** Whoever has never had anything delivered has no facts, and still needs a way to an address. */
  let hasFacts = false
  const facts = useLoad(async () => {
    if (!wanted()) return undefined
    const [stores, { data: sent }] = await Promise.all([
      // Restaurants need no store: they order without the list.
      findStores('').catch(() => undefined),
      patiently(() =>
        storeService.get<CartDeliveryInfo | null>(
          'shopping/gwcdzmsg',
          {},
          { unsaid: ['重复'], needsData: hasFacts },
        ),
      ),
    ])
    hasFacts = Boolean(sent)
    const data = (sent ?? {}) as CartDeliveryInfo
    const own = (stores ?? []).filter(
      ({ communityId }) => String(communityId) === String(data.n000067),
    )
    return {
      ...data,
      /** On another day 明天 is another one. */
      readOn: today(),
      pstime: String(data.pstime ?? '').replace('明天', ''),
      /** With its day, which the usual cart tells by itself. */
      slot: String(data.pstime ?? ''),
      store: own.length === 1 ? own[0] : undefined,
      storesFailed: !stores,
    }
  }, undefined)

  const choose = useAction({
    call: ({ communityId }: PermittedStore) =>
      storeService.post(
        'web/updatevipxq',
        { n000067: String(communityId), vipid: facts.value!.vipid },
        { offline: '网络或服务器延迟,请检查网络或者稍后再试' },
      ),
    message: false,
    reread: () => facts.reload(),
  })

  const hasAddress = () => isAddress(facts.value?.dzms)
  const choosing = ref(false)
  /** As the buyer reads it. */
  function place(withStore: boolean, fetched: boolean) {
    const { dzms, pstime, cfwz, store } = facts.value ?? {}
    const address = fetched ? [] : [dzms, pstime, cfwz]
    return [...address, withStore && store?.communityName].filter(Boolean).join('\n')
  }

  return reactive({
    facts,
    choose,
    /** Of goods that arrive on certain days; without any, the slot names its own. */
    arrival(days: string[] = [], fetched = false) {
      const { dzms, cfwz, pstime, slot, store } = facts.value ?? {}
      const when = days.length ? `${days.join('、')} ${pstime}` : slot
      const where = fetched ? [store?.communityName] : [dzms, cfwz]
      return { when, where: where.filter(Boolean).join(' · ') }
    },
    /** The stores are open to choose from. */
    choosing,
    hasAddress,
    /** What an order lacks to be delivered, or to be fetched from a store; members need one for both. */
    async problem(needsStore: boolean, seen: Seen, fetched = false) {
      if (facts.value) {
        seen.first('delivery', place(needsStore, fetched))
        seen.first('delivery read on', facts.value.readOn)
      }
      await facts.reload()
      const known = facts.value
      if (!known || facts.state !== 'here' || (needsStore && known.storesFailed))
        return '收货信息没有加载出来，请稍后再试'
      if (!fetched && !hasAddress()) return '请添加收货地址'
      if (needsStore && !known.store) {
        choosing.value = true
        return '未选择自助店'
      }
      if (seen.first('delivery read on', known.readOn) !== known.readOn)
        return '已经过了零点，请核对送达日期后再支付'
      // Another phone of the same buyer may order for another shop by now.
      const message = place(needsStore, fetched)
      const title = fetched ? '取货地点有变动，到这里取吗？' : '收货信息有变动，送到这里吗？'
      const isSame = seen.first('delivery', message) === message
      return !isSame && { message, title, confirm: '继续支付' }
    },
  })
}

export type Delivery = ReturnType<typeof useDelivery>

/** What stands in brackets is a remark: alone it leads nowhere. */
export const isAddress = (text?: string | null) => /\S/.test((text ?? '').replace(/\([^)]*\)/g, ''))
